import { messageIdStep } from "../../../tdlib/messageIdStep.ts";

const albumOffset = 2 ** 16;
const step = 8;
/** The last bits of these ids, which TDLib's never have. */
const ending = 7;

/**
 * Ids for bubbles of what TDLib hasn't named yet; it never gives such an id itself. None comes twice: a message that
 * was taken back stays out of the transcript by its id.
 */
export class BubbleIds {
  private readonly given: number[] = [];

  static has(id: number): boolean {
    return id % step === ending;
  }

  /** One before the next message from the server: after a message, or after everything in the chat. */
  next(isOfAlbum: boolean, newest: number, after?: number): number {
    const end = after === undefined ? Infinity : (Math.floor(after / messageIdStep) + 1) * messageIdStep;
    let last = Math.max(after ?? newest, ...this.given.filter((id) => id < end));
    // TDLib counts on from the last message of the server: what it names must not come between the pictures.
    const offset = last % messageIdStep;
    if (isOfAlbum && offset < albumOffset) last += albumOffset - offset;
    const id = (Math.floor(last / step) + 1) * step + ending;
    this.given.push(id);
    return id;
  }
}
