/** Changes that follow each other faster than this are taken back together. */
const pauseMs = 500;
const mostSteps = 200;

/** What the edit that follows is a part of. */
export type EditKind = "typing" | "deleting" | "composition" | "single";

/** Earlier and later states of a text. */
export class EditHistory<State> {
  private past: State[] = [];
  private future: State[] = [];
  private lastKind: EditKind = "single";
  private lastTime = Number.NEGATIVE_INFINITY;

  /** Called with the state that an edit is about to change. */
  record(before: State, kind: EditKind): void {
    const now = performance.now();
    const goesOn =
      kind === this.lastKind &&
      kind !== "single" &&
      (kind === "composition" || now < this.lastTime + pauseMs);
    this.lastKind = kind;
    this.lastTime = now;
    this.future = [];
    if (goesOn) return;
    this.past.push(before);
    if (this.past.length > mostSteps) this.past.shift();
  }

  get canUndo(): boolean {
    return this.past.length > 0;
  }

  /** The next edit is a step of its own. */
  endStep(): void {
    this.lastKind = "single";
  }

  undo(current: State): State | undefined {
    return this.step(this.past, this.future, current);
  }

  redo(current: State): State | undefined {
    return this.step(this.future, this.past, current);
  }

  clear(): void {
    this.past = [];
    this.future = [];
    this.endStep();
  }

  private step(from: State[], to: State[], current: State): State | undefined {
    const state = from.pop();
    if (state === undefined) return undefined;
    to.push(current);
    this.endStep();
    return state;
  }
}
