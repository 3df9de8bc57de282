import { type Point, pointInside } from "../../base/logicalPixels.ts";
import { type Frame, isZoomed, pan, unzoomed, type Zoom, zoomAt } from "./Zoom.ts";

/** In layout pixels: less is the trembling of a finger. */
const slack = 8;
const farEnoughToClose = 110;
/** What two taps enlarge to. */
const closeUp = 2.5;
/** In layout pixels each millisecond: a flick this fast turns the page, however short it is. */
const flickSpeed = 0.4;
/** A finger that rested before it left had no speed. */
const restMs = 80;

interface ViewerMoves {
  /** The picture in view, once it can be zoomed. */
  picture(): HTMLElement | null;
  /** Whether there is a picture one further (1) or one back (-1). */
  hasPage(step: number): boolean;
  /** Drags the pages sideways; null lets go. */
  onDrag(x: number | null): void;
  onTurn(step: number): void;
  /** Drags the picture up or down. */
  onPull(y: number): void;
  onClose(): void;
  onZoom(isZoomed: boolean): void;
}

type Movement = "drag" | "pull" | "pan" | "pinch";

/** Fingers, mouse and wheel on the pictures: they turn pages, zoom, and pull a picture away to close it. */
export class ViewerGestures {
  private readonly pointers = new Map<number, Point>();
  private movement: Movement | null = null;
  private start: Point = { x: 0, y: 0 };
  private speed = 0;
  private movedAt = 0;
  private zoom = unzoomed;
  private readonly listening = new AbortController();

  constructor(
    private readonly stage: HTMLElement,
    private readonly moves: ViewerMoves,
  ) {
    const { signal } = this.listening;
    stage.addEventListener("pointerdown", (event) => this.press(event), { signal });
    stage.addEventListener("pointermove", (event) => this.move(event), { signal });
    for (const type of ["pointerup", "pointercancel"] as const)
      stage.addEventListener(type, (event) => this.release(event), { signal });
    stage.addEventListener("dblclick", (event) => this.tapTwice(event), { signal });
    stage.addEventListener("wheel", (event) => this.turnWheel(event), { signal, passive: false });
  }

  dispose(): void {
    this.listening.abort();
  }

  /** Another picture came into view, or this one's page has another size. */
  reset(): void {
    this.show(unzoomed);
  }

  private press(event: PointerEvent): void {
    if (event.pointerType === "mouse" && event.button !== 0) return;
    const at = this.pointOf(event);
    this.pointers.set(event.pointerId, at);
    if (this.pointers.size === 1) {
      this.start = at;
      this.movement = null;
    } else if (this.pointers.size === 2 && this.moves.picture()) {
      // A second finger makes it a pinch, whatever the first one had begun.
      this.letGo();
      this.movement = "pinch";
    }
  }

  private move(event: PointerEvent): void {
    const last = this.pointers.get(event.pointerId);
    if (!last) return;
    const at = this.pointOf(event);
    this.movement ??= this.begun(at);
    if (!this.movement) return;
    // Only now: a captured pointer wouldn't press the buttons on a page.
    if (!this.stage.hasPointerCapture(event.pointerId)) this.stage.setPointerCapture(event.pointerId);
    const picture = this.moves.picture();
    if (this.movement === "drag") {
      const x = at.x - this.start.x;
      this.speed = (at.x - last.x) / Math.max(1, event.timeStamp - this.movedAt);
      this.moves.onDrag(this.moves.hasPage(-Math.sign(x)) ? x : x / 3);
    } else if (this.movement === "pull") {
      this.moves.onPull(at.y - this.start.y);
    } else if (this.movement === "pan") {
      if (picture) this.show(pan(this.zoom, difference(at, last), frameOf(picture)));
    } else if (picture) {
      const other = [...this.pointers].find(([id]) => id !== event.pointerId)?.[1];
      if (other) this.pinch(picture, last, at, other);
    }
    this.movedAt = event.timeStamp;
    this.pointers.set(event.pointerId, at);
  }

  private begun(at: Point): Movement | null {
    const { x, y } = difference(at, this.start);
    if (Math.hypot(x, y) < slack) return null;
    if (isZoomed(this.zoom)) return "pan";
    return Math.abs(x) > Math.abs(y) ? "drag" : "pull";
  }

  private pinch(picture: HTMLElement, last: Point, at: Point, other: Point): void {
    const middle = (point: Point) => ({ x: (point.x + other.x) / 2, y: (point.y + other.y) / 2 });
    const spread = distance(at, other) / Math.max(1, distance(last, other));
    const frame = frameOf(picture);
    const moved = pan(this.zoom, difference(middle(at), middle(last)), frame);
    this.show(zoomAt(moved, middle(at), moved.scale * spread, frame));
  }

  private release(event: PointerEvent): void {
    const at = this.pointers.get(event.pointerId);
    if (!at || !this.pointers.delete(event.pointerId)) return;
    const { movement } = this;
    if (this.pointers.size > 0) {
      // What is left of a pinch moves the picture, or nothing.
      this.movement = isZoomed(this.zoom) ? "pan" : "pinch";
      return;
    }
    this.movement = null;
    if (!isZoomed(this.zoom)) this.show(unzoomed);
    const isWanted = event.type === "pointerup";
    if (movement === "drag") {
      const x = at.x - this.start.x;
      const isFlick = event.timeStamp - this.movedAt < restMs && Math.abs(this.speed) > flickSpeed;
      const direction = isFlick ? this.speed : Math.abs(x) > this.stage.offsetWidth / 2 ? x : 0;
      this.moves.onDrag(null);
      if (isWanted && direction * x > 0) this.moves.onTurn(-Math.sign(x));
    } else if (movement === "pull") {
      if (isWanted && Math.abs(at.y - this.start.y) > farEnoughToClose) this.moves.onClose();
      else this.moves.onPull(0);
    }
  }

  private letGo(): void {
    if (this.movement === "drag") this.moves.onDrag(null);
    else if (this.movement === "pull") this.moves.onPull(0);
  }

  private tapTwice(event: MouseEvent): void {
    const picture = this.moves.picture();
    if (!picture) return;
    this.show(
      isZoomed(this.zoom) ? unzoomed : zoomAt(this.zoom, this.pointOf(event), closeUp, frameOf(picture)),
    );
  }

  private turnWheel(event: WheelEvent): void {
    event.preventDefault();
    const picture = this.moves.picture();
    if (!picture || this.pointers.size > 0) return;
    // Two fingers on a touchpad come as many small turns of the wheel with the control key.
    const factor = event.ctrlKey ? Math.exp(-event.deltaY / 100) : event.deltaY > 0 ? 0.9 : 1.1;
    this.show(zoomAt(this.zoom, this.pointOf(event), this.zoom.scale * factor, frameOf(picture)));
  }

  private show(zoom: Zoom): void {
    const was = isZoomed(this.zoom);
    this.zoom = zoom;
    const picture = this.moves.picture();
    if (picture)
      picture.style.transform =
        zoom.scale === 1 ? "" : `translate(${zoom.x}px, ${zoom.y}px) scale(${zoom.scale})`;
    if (isZoomed(zoom) !== was) this.moves.onZoom(!was);
  }

  private pointOf(event: MouseEvent): Point {
    return pointInside(this.stage, event.clientX, event.clientY);
  }
}

function frameOf(page: HTMLElement): Frame {
  const { offsetWidth: width, offsetHeight: height } = page;
  const picture = page.querySelector("canvas")!;
  const fit = Math.min(width / picture.width, height / picture.height);
  const margin = (length: number, shown: number) => (length - shown * fit) / 2;
  return { width, height, marginX: margin(width, picture.width), marginY: margin(height, picture.height) };
}

function difference(a: Point, b: Point): Point {
  return { x: a.x - b.x, y: a.y - b.y };
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}
