/** All in window pixels and milliseconds. */
const sideways = 1.65;
const shortest = 72;
const far = 118;
const fast = 520 / 1000;
/** The speed of a finger is that of its last moments. */
const recent = 100;
/** A finger that rested so long before it moved has opened a menu, or selects text. */
const resting = 400;
const slack = 10;

interface Point {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

/** A finger that goes from left to right, quickly or far: the way back. */
export class BackSwipe {
  private readonly points: Point[] = [];

  constructor(start: Point) {
    this.points.push(start);
  }

  move(point: Point): void {
    this.points.push(point);
  }

  get isBack(): boolean {
    const first = this.points[0]!;
    const last = this.points.at(-1)!;
    const dx = last.x - first.x;
    const begun = this.points.find(({ x, y }) => Math.hypot(x - first.x, y - first.y) > slack);
    if (!begun || begun.time - first.time > resting) return false;
    if (dx <= shortest || dx <= sideways * Math.abs(last.y - first.y)) return false;
    const before = this.points.find(({ time }) => last.time - time <= recent) ?? first;
    const speed = (last.x - before.x) / Math.max(1, last.time - before.time);
    return dx > far || speed > fast;
  }
}
