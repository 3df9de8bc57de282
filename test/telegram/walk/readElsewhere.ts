import type { ReadingWalk } from "./ReadingWalk.ts";
import type { WritingWalk } from "./WritingWalk.ts";

/** The user reads some of what is new on another device. */
export function readElsewhere(walk: ReadingWalk | WritingWalk): string | undefined {
  const { name, chat, thread, town } = walk.somePlace();
  const unread = town.account.unreadIn(chat);
  if (unread.length === 0 || thread) return undefined;
  const last = walk.pick(unread);
  town.others.readElsewhere(chat, last);
  walk.read.finish({ chat }, last.id);
  return `up to ${last.text} in ${name}`;
}
