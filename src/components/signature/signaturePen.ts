// The pen of the signature pad: an ink line that is thin where the hand is fast and thick where it is slow.
interface Point { x: number, y: number }
interface TouchPoint extends Point { time: number, dis: number }

const LINE_COLOR = '#1A1A1A'
const LINE_SIZE = 1.5
const LINE_MIN = 0.5
const LINE_MAX = 4
const PRESSURE = 1
/** Travel in px over which the writing speed is measured. */
const SMOOTHNESS = 60

const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y })
const plus = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y })
const times = (a: Point, factor: number): Point => ({ x: a.x * factor, y: a.y * factor })
const middle = (a: Point, b: Point) => times(plus(a, b), 0.5)
const length = (a: Point) => Math.hypot(a.x, a.y)
const tenth = (value: number) => Math.round(value * 10) / 10

export function createPen(context: CanvasRenderingContext2D) {
  /** Newest first. */
  let stroke: TouchPoint[] = []
  let radius = 1

  function speedWidth(chord: number) {
    let travel = 0
    let elapsed = 0
    for (let k = 0; k < stroke.length - 1 && travel <= SMOOTHNESS; k += 1) {
      travel += stroke[k]!.dis
      elapsed += stroke[k]!.time - stroke[k + 1]!.time
    }
    return Math.min(elapsed / chord * PRESSURE + LINE_MIN, LINE_MAX) * LINE_SIZE
  }

  /** A closed outline around three samples of the curve, as wide at each end as the pen is there. */
  function drawPiece(q0: Point, q1: Point, q2: Point, r0: number, r2: number) {
    const a = times(minus(q1, q0), r0 / (2 * Math.sqrt(length(minus(q1, q0)) ** 2 + 0.0001)))
    const b = times(minus(q1, q2), r2 / (2 * Math.sqrt(length(minus(q1, q2)) ** 2 + 0.0001)))
    const n1 = { x: a.y, y: -a.x }
    const n2 = { x: -b.y, y: b.x }
    const curve = (c1: Point, c2: Point, to: Point) =>
      context.bezierCurveTo(tenth(c1.x), tenth(c1.y), tenth(c2.x), tenth(c2.y), tenth(to.x), tenth(to.y))

    context.beginPath()
    context.moveTo(tenth(q0.x + n1.x), tenth(q0.y + n1.y))
    curve(plus(q1, n1), plus(q1, n2), plus(q2, n2))
    curve(minus(plus(q2, n2), b), minus(minus(q2, n2), b), minus(q2, n2))
    curve(minus(q1, n2), minus(q1, n1), minus(q0, n1))
    curve(minus(minus(q0, n1), a), minus(plus(q0, n1), a), plus(q0, n1))
    context.stroke()
    context.fill()
  }

  function drawSegment() {
    const [p0, p1, p2] = stroke
    if (!p0 || !p1) return
    const end = middle(p1, p0)
    const start = p2 ? middle(p2, p1) : p1
    const control = p2 ? p1 : middle(start, end)
    const width = speedWidth(length(minus(end, start)))
    // Neither way nor time: the speed has no value, and there is nothing to draw.
    if (Number.isNaN(width)) return

    const before = radius
    radius = width
    const samples = [0, 0.25, 0.5, 0.75, 1].map(t =>
      plus(plus(times(start, (1 - t) ** 2), times(control, 2 * t * (1 - t))), times(end, t ** 2)))
    const widthAt = (sample: number) => before + (radius - before) * sample / 5
    context.fillStyle = context.strokeStyle = LINE_COLOR
    drawPiece(samples[0]!, samples[1]!, samples[2]!, widthAt(0), widthAt(2))
    drawPiece(samples[2]!, samples[3]!, samples[4]!, widthAt(2), widthAt(4))
  }

  return {
    get radius() { return radius },
    move(x: number, y: number, time = Date.now()) {
      const last = stroke[0]
      stroke.unshift({ x, y, time, dis: last ? length(minus({ x, y }, last)) : 0 })
      drawSegment()
    },
    lift() { stroke = [] },
  }
}
