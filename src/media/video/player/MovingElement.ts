import type { Disposable } from "../../../base/Disposable.ts";

/** An element that lies in one of several holders at a time, and lives on while it moves from one to the next. */
export class MovingElement<E extends HTMLElement> implements Disposable {
  /** Those that want it, the latest last: that one has it. */
  private holders: Element[] = [];
  private readonly parking = document.createElement("div");

  constructor(readonly element: E) {
    this.parking.hidden = true;
    document.body.append(this.parking);
    this.parking.append(element);
  }

  /** Brings it there until the result is disposed; then it returns to where it was. */
  showIn(holder: Element): Disposable {
    this.holders.push(holder);
    this.move();
    return {
      dispose: () => {
        this.holders = this.holders.filter((other) => other !== holder);
        this.move();
      },
    };
  }

  dispose(): void {
    this.parking.remove();
  }

  private move(): void {
    const target = this.holders.at(-1) ?? this.parking;
    if (this.element.parentElement === target) return;
    // Moved in one step, it isn't taken out of the page in between: a video goes on without a pause.
    if (target.isConnected && this.element.isConnected) target.moveBefore(this.element, null);
    else target.append(this.element);
  }
}
