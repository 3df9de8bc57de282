import type { Disposable } from "../base/Disposable.ts";

/** Answers true when it took care of Back itself. */
export type BackHandler = () => boolean;

/** Who may take care of Back. The newest handler is asked first, so what was opened last closes first. */
export class BackDispatcher {
  private handlers: BackHandler[] = [];

  add(handler: BackHandler): Disposable {
    const own: BackHandler = () => handler();
    this.handlers.push(own);
    return {
      dispose: () => {
        this.handlers = this.handlers.filter((other) => other !== own);
      },
    };
  }

  /** False when nobody had anything to close. */
  back(): boolean {
    return [...this.handlers].reverse().some((handler) => handler());
  }
}

/**
 * The one road of Back: Escape, the browser's Back button, a swipe and a page's own back control all end here.
 */
export const backDispatcher = new BackDispatcher();
