// Where the phone is, in the coordinate systems that Chinese maps use.
import gcoord from 'gcoord'
import { platform } from './device'

export interface Point { longitude: number, latitude: number }
type System = Parameters<typeof gcoord.transform>[1]

const TIMEOUT = 20_000

const convert = ({ longitude, latitude }: Point, from: System, to: System): Point => {
  const [x, y] = gcoord.transform([longitude, latitude], from, to)
  return { longitude: x, latitude: y }
}

async function measured(): Promise<Point> {
  const options = { enableHighAccuracy: true, timeout: TIMEOUT, maximumAge: 30_000 }
  // An iPhone's web view would ask for the position a second time; Android's needs no Google services for it.
  if (platform === 'ios') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return (await Geolocation.getCurrentPosition(options)).coords
  }
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, options)
  })
}

/** The phone's position in GCJ-02; rejects when there is none. */
export async function position(): Promise<Point> {
  // The system's own time limit starts only once the user has allowed the use.
  const late = new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('no position in time')), 2 * TIMEOUT)
  })
  return convert(await Promise.race([measured(), late]), gcoord.WGS84, gcoord.GCJ02)
}

export const toBaidu = (point: Point) => convert(point, gcoord.GCJ02, gcoord.BD09)
export const fromBaidu = (point: Point) => convert(point, gcoord.BD09, gcoord.GCJ02)
