/*
 * Compares one reading of the page with the simulated town and gathers each mismatch as a text, so
 * an empty array means that both agree. The badges are compared whatever is open, the chat list
 * only while its tab is showing, and then the open view by its kind.
 */
import { compareBadge, compareList, compareTopics, isInFolder } from "./compareLists.ts";
import { compareComments, compareMessages, comparePosts } from "./compareMessages.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";
import type { ShownPage } from "./shownPage.ts";

/** Where the program shows something else than Telegram knows. */
export function differences({ town, open, folder }: ReadingWalk, shown: ShownPage): string[] {
  const { account, chats } = town;
  const main = chats.filter((chat) => !chat.folder);
  const archived = chats.filter((chat) => chat.folder);
  const found = [
    ...compareBadge(account, "The tab", main, shown.badge),
    ...compareBadge(account, "The title", main, shown.titleBadge),
  ];
  const isAtPost = open !== null && typeof open !== "string" && open.post !== undefined;
  // The tab with the chats is elsewhere then.
  if (open !== "moments" && !isAtPost) {
    const inFolder = folder && chats.filter((chat) => isInFolder(account, chat, folder));
    // A folder draws on all chats, archived ones included. Without a folder the list has the main
    // chats, and the archived ones are handed over separately.
    const kind = inFolder ? { isFolder: true } : { archived };
    found.push(...compareList(account, inFolder ?? main, shown.chats, kind));
  }
  if (open === "topics") found.push(...compareTopics(account, town.forum, shown.rows));
  else if (open === "archive") found.push(...compareList(account, archived, shown.rows));
  else if (open === "moments") found.push(...comparePosts(town.channels, shown));
  else if (open && isAtPost) found.push(...compareComments(open, shown));
  else if (open) found.push(...compareMessages(open, shown));
  return found;
}
