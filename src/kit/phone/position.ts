// Where the phone is, in the coordinate systems that Chinese maps use.
import gcoord from 'gcoord'

export interface Point { longitude: number, latitude: number }

type System = Parameters<typeof gcoord.transform>[1]

const convert = ({ longitude, latitude }: Point, from: System, to: System): Point => {
  const [x, y] = gcoord.transform([longitude, latitude], from, to)
  return { longitude: x, latitude: y }
}

/** The phone's position in GCJ-02; rejects when there is none. */
export async function position(): Promise<Point> {
  const found = await new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, { enableHighAccuracy: true, timeout: 15_000, maximumAge: 30_000 })
  })
  return convert(found.coords, gcoord.WGS84, gcoord.GCJ02)
}

export const toBaidu = (point: Point) => convert(point, gcoord.GCJ02, gcoord.BD09)
export const fromBaidu = (point: Point) => convert(point, gcoord.BD09, gcoord.GCJ02)
