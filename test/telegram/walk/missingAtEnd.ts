import { albumOf } from "./albumOf.ts";
import { messagesIn } from "./Place.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";

/** What isn't as it should be where somebody has gone to the newest message: it is before them, and all is read. */
export async function missingAtEnd(walk: ReadingWalk): Promise<readonly string[]> {
  const { town, chat, thread } = walk.here!;
  const found: string[] = [];
  const messages = messagesIn(walk.here!);
  const inView = await walk.inView();
  const newest = albumOf(messages.at(-1)!, messages).map(({ text }) => text);
  if (newest[0] && !newest.some((text) => inView.includes(text)))
    found.push(`${newest.join(" ")} is the newest, and not in view`);
  const { length } = town.account.unreadIn(chat, chat.topics.get(thread ?? 0));
  if (length > 0) found.push(`${length} are unread at the newest`);
  return found;
}
