import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { messagesIn, type Place } from "./Place.ts";
import type { ShownMessage, ShownPage } from "./shownPage.ts";
import { wordsIn } from "./WrittenWords.ts";

interface ServerRow extends ShownMessage {
  readonly first: ServerMessage;
}

/** An album is one row. */
function rowsIn(place: Pick<Place, "chat" | "thread" | "post">): readonly ServerRow[] {
  const { chat, thread } = place;
  const rows: ServerRow[] = [];
  for (const message of messagesIn(place)) {
    const { action, albumId, replyTo } = message;
    const text = wordsIn(message.text).join(" ");
    const last = rows.at(-1);
    if (albumId && last?.first.albumId === albumId) {
      const marks = [...last.marks.filter((mark) => !/^[a-z]/.test(mark)), ...marksOf(chat, message)];
      rows[rows.length - 1] = { ...last, words: `${last.words} ${text}`.trim(), marks };
      continue;
    }
    const isAnswer = !action && replyTo && replyTo !== thread;
    const answered = chat.find(replyTo ?? 0);
    const quote = isAnswer ? (answered ? wordsIn(answered.text).join(" ") : "Deleted message") : null;
    rows.push({ words: text, quote, marks: marksOf(chat, message), first: message });
  }
  return rows;
}

function marksOf({ me, readOutbox }: ServerChat, message: ServerMessage): readonly string[] {
  const { id, from, edited, reactions } = message;
  const counts = new Map<string, number>();
  for (const emoji of [...reactions.values()].flat()) counts.set(emoji, (counts.get(emoji) ?? 0) + 1);
  return [
    ...(edited ? ["edited"] : []),
    ...(from === me ? [id <= readOutbox ? "read" : "sent"] : []),
    ...[...counts].map(([emoji, count]) => `${emoji}${count}`),
  ];
}

/** The line above what is new may divide an album. */
function withWholeAlbums(
  shown: readonly ShownMessage[],
  all: readonly ShownMessage[],
): readonly ShownMessage[] {
  const rows: ShownMessage[] = [];
  for (const row of shown) {
    const words = `${rows.at(-1)?.words} ${row.words}`;
    if (row.words && all.some((one) => one.words.includes(words))) rows.push({ ...rows.pop()!, words });
    else rows.push(row);
  }
  return rows;
}

/** Nothing else of the town matters. */
type Read = Pick<Place, "chat" | "thread" | "post"> & { readonly town: Pick<Place["town"], "account"> };

/** The text of an open chat or topic. */
export function compareMessages(place: Read, shown: ShownPage): string[] {
  const { isAtEnd, isAtStart, pinned, draft: typed } = shown;
  if (shown.isLoading) return ["It is loading"];
  const all = rowsIn(place);
  const messages = withWholeAlbums(shown.messages, all);
  if (messages.length === 0) return all.length === 0 ? [] : ["Nothing is shown"];
  // What Telegram itself says has no words of its own.
  const known = messages.findIndex(({ words }) => words);
  if (known < 0) return [];
  const first = all.findIndex(({ words }) => words === messages[known]?.words) - known;
  const end = first + messages.length;
  const wanted = all.slice(Math.max(0, first), end);
  if (textOf(wanted) !== textOf(messages))
    return [`It shows ${textOf(messages)}, and Telegram has ${textOf(wanted)}`];
  const found: string[] = [];
  if (isAtEnd && end < all.length) found.push(`It ends before ${textOf(all.slice(end, end + 3))}`);
  if (isAtStart && first > 0) found.push(`It begins after ${textOf(all.slice(first - 3, first))}`);
  for (const [index, { words, quote, marks }] of wanted.entries()) {
    const drawn = messages[index]!;
    if (quote !== drawn.quote) found.push(`${words} quotes ${drawn.quote} and not ${quote}`);
    // In a topic others read apart from the rest.
    const told = (all: readonly string[]) =>
      all
        .filter((one) => !place.thread || !/^(read|sent)$/.test(one))
        .sort()
        .join();
    if (words && told(marks) !== told(drawn.marks))
      found.push(`${words} is ${told(drawn.marks)} and not ${told(marks)}`);
  }
  const { account } = place.town;
  const unread = account.unreadIn(place.chat, place.chat.topics.get(place.thread ?? 0)).length;
  if (shown.unread !== null && shown.unread !== unread)
    found.push(`${unread} messages are new and not ${shown.unread}`);
  const { draft } = place.chat;
  const written = (draft?._ === "draftMessage" && draft.message) || "";
  if (!place.thread && written !== typed) found.push(`The field has ${typed} and not ${written}`);
  const pins = messagesIn(place)
    .filter(({ isPinned }) => isPinned)
    .map(({ text }) => wordsIn(text).join(" "));
  if (pinned === null ? pins.length > 0 : !pins.includes(pinned))
    found.push(`The pinned bar shows ${pinned}, and there are ${pins.join(" ") || "none"}`);
  return found;
}

const textOf = (rows: readonly ShownMessage[]) => rows.map(({ words }) => words).join(", ");

/** What Moments shows: by date, and within a channel by number. */
export function comparePosts(
  channels: readonly ServerChat[],
  { messages, newPosts, isAtStart }: ShownPage,
): string[] {
  const all = channels
    .flatMap((chat) => rowsIn({ chat }).map((row) => ({ ...row, chat })))
    .filter(({ words }) => words)
    .sort((a, b) => b.first.date - a.first.date || a.chat.id - b.chat.id || b.first.id - a.first.id);
  const first = all.findIndex(({ words }) => words === messages[0]?.words);
  const wanted = all.slice(Math.max(0, first), first + messages.length);
  if (textOf(wanted) !== textOf(messages))
    return [`It shows the posts ${textOf(messages)}, and Telegram has ${textOf(wanted)}`];
  return isAtStart && first !== newPosts ? [`${first} posts are new and not ${newPosts}`] : [];
}

/** What is below a post, the newest first. What came while it was read waits until the reader wants it. */
export function compareComments(place: Place, { comments, unread }: ShownPage): string[] {
  const all = messagesIn(place)
    .map(({ text }) => text)
    .reverse()
    .slice(unread ?? 0);
  const wanted = all.slice(0, Math.max(comments.length, Math.min(all.length, 20)));
  return wanted.join(" ") === comments.join(" ")
    ? []
    : [`It shows the comments ${comments.join(" ")}, and Telegram has ${wanted.join(" ")}`];
}
