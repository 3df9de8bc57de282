import type { foundMessages } from "../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { Renew } from "../../records/followMessages.ts";
import { TDParse } from "../../records/TDParse.ts";
import { searchChat } from "../../tdlib/searchChat.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { SearchHit } from "./SearchHit.ts";
import { type MessageTab, SearchTab } from "./SearchTab.ts";

const pageSize = 60;

type Page = Pick<foundMessages, "messages" | "next_offset">;

/** Messages that are searched on their own, page after page. */
interface Source {
  readonly ask: (offset: string) => Promise<Page>;
  offset: string;
  state: "idle" | "failed" | "complete";
  /** Those that came and aren't shown yet, the newest first. */
  waiting: readonly ChatMessage[];
}

/** The messages of all chats that one search finds, the newest first. */
export class FoundMessages {
  private readonly sources: readonly Source[];
  /** A message may be found in both lists. */
  private readonly known = new Set<string>();

  constructor(
    private readonly store: ChatStore,
    query: string,
    tab: MessageTab,
  ) {
    const filter = SearchTab.filterOf(tab);
    const common = { query, limit: pageSize, filter };
    const inLists = (["main", "archive"] as const).map((list) => (offset: string) => {
      const chat_list = ChatListRef.toTd(list);
      return store.query({
        "@type": "searchMessages",
        ...common,
        chat_list,
        offset,
        min_date: 0,
        max_date: 0,
      });
    });
    // What is said in secret only this device can search, and without words only chat by chat.
    const inSecret =
      query === "" && tab !== "posts"
        ? secretChats(store).map((chat_id) => async (offset: string) => {
            const { messages, next } = await searchChat(store, { ...common, chat_id }, offset);
            return { messages: [...messages], next_offset: next };
          })
        : [
            (offset: string) =>
              store.query({ "@type": "searchSecretMessages", ...common, chat_id: 0, offset }),
          ];
    this.sources = [...inLists, ...inSecret].map((ask) => ({ ask, offset: "", state: "idle", waiting: [] }));
  }

  get isComplete(): boolean {
    return this.sources.every(({ state, waiting }) => state === "complete" && waiting.length === 0);
  }

  get hasFailed(): boolean {
    return this.sources.some(({ state }) => state === "failed");
  }

  /** What follows; nothing when all is complete, or when what is missing couldn't be asked for. */
  async next(isWanted: () => boolean): Promise<readonly SearchHit[]> {
    let found: readonly ChatMessage[];
    do {
      // What failed is asked for again only when somebody wants more.
      await Promise.all(this.sources.filter(isEmpty).map((source) => this.load(source)));
      found = this.takeNewest();
    } while (found.length === 0 && !this.isComplete && !this.hasFailed && isWanted());
    // Their rows name the chats.
    await Promise.all(found.map(({ chatId = 0 }) => this.store.request(chatId)));
    return found.map(SearchHit.message);
  }

  /** What isn't shown yet may be changed or deleted, too. */
  renew(renew: Renew): void {
    for (const source of this.sources) source.waiting = renew(source.waiting);
  }

  private async load(source: Source): Promise<void> {
    try {
      const page = await source.ask(source.offset);
      source.waiting = TDParse.messages(page)
        .filter(({ chatId }) => chatId !== undefined)
        .sort((a, b) => b.date - a.date);
      source.offset = page.next_offset;
      source.state = page.next_offset ? "idle" : "complete";
    } catch {
      source.state = "failed";
    }
  }

  /** As far as nothing newer can come from elsewhere any more. */
  private takeNewest(): readonly ChatMessage[] {
    const found: ChatMessage[] = [];
    while (!this.sources.some((source) => isEmpty(source) && source.state === "idle")) {
      const [first] = this.sources
        .filter(({ waiting }) => waiting.length > 0)
        .sort((a, b) => b.waiting[0]!.date - a.waiting[0]!.date);
      if (!first) break;
      const [message, ...others] = first.waiting;
      first.waiting = others;
      const key = `${message!.chatId}:${message!.id}`;
      // It may have waited while its words changed, or what the user wants to see.
      if (!this.known.has(key) && !this.store.unwanted.has(message!)) found.push(message!);
      this.known.add(key);
    }
    return found;
  }
}

const isEmpty = ({ state, waiting }: Source) => waiting.length === 0 && state !== "complete";

function secretChats(store: ChatStore): readonly number[] {
  return (["main", "archive"] as const)
    .flatMap((list) => store.list(list))
    .filter(({ kind }) => kind === "secret")
    .map(({ chatId }) => chatId);
}
