import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { nameOf } from "./Place.ts";

export type Folder = Extract<Written<"DialogFilter">, { readonly _: "dialogFilter" }>;

export const archiveName = "Group Assistant";

/** The most that a badge tells exactly. */
const mostCounted = 99;

/** In a forum Telegram goes on counting what was read in its topics, and the program may know better. */
interface Counts {
  readonly least: number;
  readonly most: number;
}

function unreadCounts(account: TelegramAccount, chats: readonly ServerChat[]): Counts {
  let least = 0;
  let most = 0;
  for (const chat of chats) {
    const all = account.unreadIn(chat).length;
    const topics = [...chat.topics.values()].map((topic) => account.unreadIn(chat, topic).length);
    const inTopics = topics.reduce((sum, count) => sum + count, 0);
    least += chat.info.isForum ? Math.min(all, inTopics) : all;
    most += all;
  }
  return { least, most };
}

/** Badges leave out what is muted. */
export function compareBadge(
  account: TelegramAccount,
  name: string,
  chats: readonly ServerChat[],
  badge: string,
): string[] {
  const { least, most } = unreadCounts(
    account,
    chats.filter(({ mutedUntil }) => !mutedUntil),
  );
  const shown = badge === `${mostCounted}+` ? mostCounted + 1 : Number(badge);
  return shown < Math.min(least, mostCounted + 1) || shown > most
    ? [`${name} counts ${badge} and not ${most}`]
    : [];
}

/** Whether a chat belongs into a folder of the user's. */
export function isInFolder(account: TelegramAccount, chat: ServerChat, folder: Folder): boolean {
  if (folder.include_peers?.some((one) => "channel_id" in one && one.channel_id === chat.id)) return true;
  if (folder.exclude_muted && chat.mutedUntil) return false;
  if (folder.exclude_read && !chat.isMarkedUnread && account.unreadIn(chat).length === 0) return false;
  if (folder.exclude_archived && chat.folder) return false;
  if (chat.kind !== "user") return Boolean(chat.isBroadcast ? folder.broadcasts : folder.groups);
  return Boolean(account.people.get(chat.id)?.isContact ? folder.contacts : folder.non_contacts);
}

/** Pinned ones, then those with the newest message or draft. A folder has pinned ones of its own, and here none. */
function inOrder(
  chats: readonly ServerChat[],
  isFolder = false,
  draftDates?: ReadonlyMap<string, number>,
): readonly ServerChat[] {
  const place = ({ pinNumber, newest, draft }: ServerChat) => {
    const written = draft?._ === "draftMessage" ? (draftDates?.get(draft.message) ?? draft.date) : 0;
    return [
      isFolder ? 0 : pinNumber,
      Math.max(newest!.date, written),
      written > newest!.date ? 0 : newest!.id,
    ] as const;
  };
  return chats.toSorted((a, b) => {
    const [before, after] = [place(a), place(b)];
    const index = before.findIndex((one, at) => one !== after[at]);
    return index < 0 ? b.chatId - a.chatId : after[index]! - before[index]!;
  });
}

interface ListKind {
  readonly isFolder?: boolean;
  /** The main list ends with them. */
  readonly archived?: readonly ServerChat[];
  /** When the library took the drafts, by their words: the list follows that. */
  readonly draftDates?: ReadonlyMap<string, number>;
}

/** One of the user's lists. */
export function compareList(
  account: TelegramAccount,
  chats: readonly ServerChat[],
  rows: readonly string[],
  { isFolder, archived = [], draftDates }: ListKind = {},
): string[] {
  const sorted = inOrder(chats, isFolder, draftDates);
  const names = sorted.map((chat) => nameOf(account, chat));
  if (archived.length > 0) names.push(archiveName);
  if (names.join() !== rows.map((row) => row.split(",")[0]).join())
    return [`It lists ${rows.join("; ")}, and Telegram has ${names.join(", ")}`];
  const found = sorted.flatMap((chat, index) => {
    const row = rows[index]!;
    return [
      ...compareRow(rows[index]!, unreadCounts(account, [chat]), newestWords(chat)),
      ...compareStates(chat, row),
    ];
  });
  const [newest] = inOrder(archived);
  if (newest) found.push(...compareRow(rows.at(-1)!, unreadCounts(account, archived), newest.newest!.text));
  return found;
}

/** As its row shows them. */
export function newestWords({ newest, draft }: ServerChat): string {
  return (draft?._ === "draftMessage" && draft.message) || newest!.text;
}

function compareStates(chat: ServerChat, row: string): string[] {
  const states = {
    Muted: Boolean(chat.mutedUntil),
    Pinned: chat.isPinned,
    "Marked as unread": chat.isMarkedUnread && !row.includes("unread message"),
  };
  return Object.entries(states)
    .filter(([name, isSo]) => row.includes(`, ${name},`) !== isSo)
    .map(([name, isSo]) => `"${name}" is ${isSo ? "missing" : "wrong"}: ${row}`);
}

export function compareTopics(
  account: TelegramAccount,
  forum: ServerChat,
  rows: readonly string[],
): string[] {
  return [...forum.topics.values()].flatMap((topic) => {
    const unread = account.unreadIn(forum, topic).length;
    const row = rows.find((one) => one.startsWith(`${topic.title},`)) ?? `${topic.title} is nowhere`;
    return compareRow(row, { least: unread, most: unread }, forum.thread(topic.id).at(-1)!.text);
  });
}

function compareRow(row: string, { least, most }: Counts, words: string): string[] {
  const unread = Number(/, (\d+) unread message/.exec(row)?.[1] ?? 0);
  const found: string[] = [];
  if (unread < least || unread > most) found.push(`${most} messages are unread: ${row}`);
  if (!row.includes(words)) found.push(`The newest is ${words}: ${row}`);
  return found;
}
