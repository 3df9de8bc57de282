import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { compareComments, compareMessages, comparePosts } from "./compareMessages.ts";
import { nameOf } from "./Place.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";
import type { ShownPage } from "./shownPage.ts";

/** The most that the tab's badge tells exactly. */
const mostCounted = 99;

/** Where the program shows something else than Telegram knows. */
export function differences({ town, open }: ReadingWalk, shown: ShownPage): string[] {
  const { account, chats } = town;
  const isAtPost = open !== null && typeof open !== "string" && open.post !== undefined;
  // The tab with the chats is elsewhere then.
  const found = open === "moments" || isAtPost ? [] : compareChats(account, chats, shown.chats);
  const counts = chats
    .filter(({ mutedUntil, folder }) => !mutedUntil && !folder)
    .map((chat) => unreadCounts(account, chat));
  const [least, most] = ["least", "most"].map((one) =>
    Math.min(
      mostCounted + 1,
      counts.reduce((sum, count) => sum + count[one as "least"], 0),
    ),
  );
  found.push(...compareOrder(account, chats, shown.chats));
  const badge = shown.badge === "99+" ? mostCounted + 1 : Number(shown.badge);
  if (badge < least! || badge > most!) found.push(`The tab counts ${badge} and not ${most}`);
  if (open === "topics") found.push(...compareTopics(account, town.forum, shown.topics));
  else if (open === "moments") found.push(...comparePosts(town.channels, shown));
  else if (open && isAtPost) found.push(...compareComments(open, shown));
  else if (open) found.push(...compareMessages(open, shown));
  return found;
}

interface Counts {
  readonly least: number;
  readonly most: number;
}

/** In a forum Telegram goes on counting what was read in its topics, and the program may know better. */
function unreadCounts(account: TelegramAccount, chat: ServerChat): Counts {
  const most = account.unreadIn(chat).length;
  if (!chat.info.isForum) return { least: most, most };
  const topics = [...chat.topics.values()].map((topic) => account.unreadIn(chat, topic).length);
  const inTopics = topics.reduce((sum, count) => sum + count, 0);
  return { least: Math.min(most, inTopics), most };
}

function compareChats(
  account: TelegramAccount,
  chats: readonly ServerChat[],
  rows: readonly string[],
): string[] {
  return chats.flatMap((chat) =>
    compareRow(nameOf(account, chat), rows, unreadCounts(account, chat), chat.newest),
  );
}

/** Pinned ones, then the newest first. */
function compareOrder(
  account: TelegramAccount,
  chats: readonly ServerChat[],
  rows: readonly string[],
): string[] {
  const place = ({ pinNumber, newest }: ServerChat) => pinNumber || (newest?.date ?? 0) / 1e10;
  const shown = rows.flatMap(
    (row) => chats.find((chat) => row.startsWith(`${nameOf(account, chat)},`)) ?? [],
  );
  return shown.some((chat, index) => index > 0 && place(chat) > place(shown[index - 1]!))
    ? [`The chats stand in another order: ${rows.join("; ")}`]
    : [];
}

function compareTopics(account: TelegramAccount, forum: ServerChat, rows: readonly string[]): string[] {
  return [...forum.topics.values()].flatMap((topic) => {
    const unread = account.unreadIn(forum, topic).length;
    const newest = forum.thread(topic.id).at(-1);
    return compareRow(topic.title, rows, { least: unread, most: unread }, newest);
  });
}

function compareRow(
  name: string,
  rows: readonly string[],
  { least, most }: Counts,
  newest: ServerMessage | undefined,
): string[] {
  const row = rows.find((one) => one.startsWith(`${name},`)) ?? "nowhere";
  const unread = Number(/, (\d+) unread message/.exec(row)?.[1] ?? 0);
  const found: string[] = [];
  if (unread < least || unread > most) found.push(`${name} has ${most} unread messages: ${row}`);
  if (newest && !row.includes(newest.text)) found.push(`${name} ends with ${newest.text}: ${row}`);
  return found;
}
