import { messageIdStep } from "../../../tdlib/messageIdStep.ts";

const albumOffset = 2 ** 16;

/**
 * Ids for bubbles of what TDLib hasn't named yet; it never gives such an id itself. None comes twice: a message that
 * was taken back stays out of the transcript by its id.
 */
export class BubbleIds {
  private readonly given: number[] = [];

  /** One before the next message from the server: after a message, or after everything in the chat. */
  next(isOfAlbum: boolean, newest: number, after?: number): number {
    const end = after === undefined ? Infinity : (Math.floor(after / messageIdStep) + 1) * messageIdStep;
    let last = Math.max(after ?? newest, ...this.given.filter((id) => id < end));
    // TDLib counts on from the last message of the server: what it names must not come between the pictures.
    const offset = last % messageIdStep;
    if (isOfAlbum && offset < albumOffset) last += albumOffset - offset;
    const id = (Math.floor(last / 8) + 1) * 8 + 7;
    this.given.push(id);
    return id;
  }
}
