import type { Walk } from "../Walk.ts";

/** Something that the person does, or that happens to them. */
export interface Deed {
  /** By which a walk can leave it out. Several may share one. */
  readonly name: string;
  /** Compared with the others. */
  readonly often: number;
  act(walk: Walk): void | Promise<void>;
}

/** Whether Telegram refuses shows elsewhere. */
export const nothing = (_: unknown): void => {};
