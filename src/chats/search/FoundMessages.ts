import type { message } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import type { ListedItems } from "../../base/PagedList.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { type FoundPage, searchChat } from "../../tdlib/searchChat.ts";
import { searchMessages } from "../../tdlib/searchMessages.ts";
import { searchSecretMessages } from "../../tdlib/searchSecretMessages.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { SearchHit } from "./SearchHit.ts";
import { type MessageTab, SearchTab } from "./SearchTab.ts";

const limit = 60;

/** The messages of all chats that one search finds, the newest first: several lists that are shown as one. */
export class FoundMessages extends ChangeNotifier implements ListedItems<SearchHit> {
  items: readonly SearchHit[] = emptyList;
  private readonly lists: readonly MessagePages[];
  /** All lists have come as far as this. */
  private reached = Number.POSITIVE_INFINITY;
  /** Messages from then on are shown. */
  private since = Number.POSITIVE_INFINITY;

  constructor(account: Pick<Account, "chats" | "td" | "unwanted">, query: string, tab: MessageTab) {
    super();
    const { chats, td } = account;
    const question = { query, limit, filter: SearchTab.filterOf(tab) };
    const inLists = (["main", "archive"] as const).map((list) => (start: string) => {
      const chat_list = ChatListRef.toTd(list);
      return searchMessages(td, { ...question, chat_list }, start);
    });
    // What is said in secret only this device can search, and without words only chat by chat.
    const inSecret =
      query === "" && tab !== "posts"
        ? secretChats(chats).map(
            (chat_id) => (start: string) => searchChat(td, { ...question, chat_id }, start),
          )
        : [(start: string) => searchSecretMessages(td, { ...question, chat_id: 0 }, start)];
    const isNews = ({ content }: message) => query === "" && SearchTab.has(tab, content);
    this.lists = [...inLists, ...inSecret].map((ask) => {
      const askWithChats = async (start: string): Promise<FoundPage> => {
        const page = await ask(start);
        // Their rows name the chats.
        await Promise.all(page.messages.map(({ chat_id }) => chats.request(chat_id)));
        return page;
      };
      const list = new MessagePages(account, askWithChats, { isNews });
      list.addListener(() => this.join());
      return list;
    });
  }

  override dispose(): void {
    for (const list of this.lists) list.dispose();
    super.dispose();
  }

  get state(): MessagePages["state"] {
    const states = this.lists.map(({ state }) => state);
    return (["loading", "failed", "idle"] as const).find((state) => states.includes(state)) ?? "complete";
  }

  get error(): unknown {
    return this.lists.find(({ state }) => state === "failed")?.error;
  }

  async loadMore(): Promise<void> {
    if (this.state === "idle") await this.retry();
  }

  async retry(): Promise<void> {
    const { length } = this.items;
    // What comes may be shown already: a chat can move from one list to the other.
    do await Promise.all(this.lists.filter((list) => this.isUsedUp(list)).map((list) => list.retry()));
    while (this.items.length === length && this.state === "idle" && !this.isDisposed);
  }

  private isUsedUp(list: MessagePages): boolean {
    return list.state === "failed" || oldestOf(list) >= this.reached;
  }

  /** As far as nothing newer can come from elsewhere any more, or can't be had. */
  private join(): void {
    const open = this.lists.filter(({ state }) => state !== "complete");
    this.reached = Math.min(this.reached, oldestOfAll(open));
    // One that was asked for anew may reach less far, and would leave a gap.
    for (const list of open) if (list.state === "idle" && oldestOf(list) > this.reached) void list.loadMore();
    const { state } = this;
    if (state === "failed") this.since = oldestOfAll(open.filter((list) => list.state === "idle"));
    // What is shown while one has failed stays until that has an answer.
    else this.since = state === "loading" ? Math.min(this.since, this.reached) : this.reached;
    const messages = new Map<string, ChatMessage>();
    for (const message of this.lists.flatMap(({ items }) => items))
      if (message.date >= this.since) messages.set(`${message.chatId}:${message.id}`, message);
    this.items = [...messages.values()].sort((a, b) => b.date - a.date).map(SearchHit.message);
    this.notifyListeners();
  }
}

/** When the last message was sent that has come of a list so far. */
const oldestOf = ({ items }: MessagePages) => items.at(-1)?.date ?? Number.POSITIVE_INFINITY;
/** The same for the one that has come least far. */
const oldestOfAll = (lists: readonly MessagePages[]) => Math.max(...lists.map(oldestOf));

function secretChats(store: ChatStore): readonly number[] {
  return (["main", "archive"] as const)
    .flatMap((list) => store.list(list))
    .filter(({ kind }) => kind === "secret")
    .map(({ chatId }) => chatId);
}
