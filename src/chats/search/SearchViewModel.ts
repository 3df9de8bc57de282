import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { delay } from "../../base/timing.ts";
import type { People } from "../../people/People.ts";
import { usernameOf } from "../../people/usernameOf.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../../tdlib/TdObject.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { type ChatHit, SearchHit } from "./SearchHit.ts";
import { type MessageTab, SearchTab } from "./SearchTab.ts";

const mostChats = 50;
const mostPublicChats = 30;
const mostMessages = 60;
/** Whoever types faster than Telegram answers makes it wait for a pause: it limits how often one may search. */
const typingPauseMs = 150;
interface Answer {
  readonly hits: readonly SearchHit[];
  /** Every request was answered. */
  readonly isWhole: boolean;
}

const none: readonly SearchHit[] = [];

/** What the search screen found, for each of its tabs. Only the latest search may show anything. */
export class SearchViewModel extends ChangeNotifier {
  private readonly results = new Map<SearchTab, readonly SearchHit[]>();
  private readonly loading = new Set<SearchTab>();
  private readonly failed = new Set<SearchTab>();
  private generation = 0;
  /** Searches that Telegram hasn't answered. */
  private unanswered = 0;

  constructor(
    private readonly store: ChatStore,
    private readonly people: People,
  ) {
    super();
  }

  resultsFor(tab: SearchTab): readonly SearchHit[] {
    return this.results.get(tab) ?? none;
  }

  isLoading(tab: SearchTab): boolean {
    return this.loading.has(tab);
  }

  /** Telegram couldn't be asked, so there may be more than was found. */
  hasFailed(tab: SearchTab): boolean {
    return this.failed.has(tab);
  }

  search(text: string, tab: SearchTab): void {
    const query = text.trim();
    this.generation += 1;
    this.failed.delete(tab);
    if (query === "" && tab === "chats") {
      this.results.set(tab, none);
      this.loading.delete(tab);
    } else {
      this.loading.add(tab);
      void this.run(query, tab, this.generation);
    }
    this.notifyListeners();
  }

  private async run(query: string, tab: SearchTab, generation: number): Promise<void> {
    const isWanted = () => generation === this.generation && !this.isDisposed;
    const show = (hits: readonly SearchHit[]) => {
      this.results.set(tab, hits);
      this.notifyListeners();
    };
    let known: readonly SearchHit[] = none;
    if (tab === "chats") {
      // What this device knows is shown before Telegram is asked for more.
      known = await this.findOwnChats(query);
      if (!isWanted()) return;
      if (known.length > 0) show(known);
    }
    if (this.unanswered > 0) await delay(typingPauseMs);
    if (!isWanted()) return;
    this.unanswered += 1;
    const { hits: more, isWhole } = await (tab === "chats"
      ? this.findPublicChats(query, known)
      : this.findMessages(query, tab));
    this.unanswered -= 1;
    if (!isWanted()) return;
    this.loading.delete(tab);
    if (!isWhole) this.failed.add(tab);
    show([...known, ...more]);
  }

  private async findOwnChats(query: string): Promise<readonly SearchHit[]> {
    const [found, contacts] = await Promise.all([
      this.ask({ "@type": "searchChats", query, limit: mostChats }),
      this.ask({ "@type": "searchContacts", query, limit: mostChats }),
    ]);
    const chats = await this.chatHits((found?.chat_ids ?? []).slice(0, mostChats));
    // Whoever has only a secret chat with the user can still be written to in an ordinary one.
    const ordinary = chats.filter(({ chat }) => chat.kind !== "secret");
    const usersWithChat = new Set(ordinary.map(({ chat }) => chat.userId));
    const others = (contacts?.user_ids ?? []).filter((userId) => !usersWithChat.has(userId));
    return [...chats, ...this.userHits(others)];
  }

  private async findPublicChats(query: string, known: readonly SearchHit[]): Promise<Answer> {
    const username = usernameOf(query);
    const [publicChats, named] = await Promise.all([
      this.ask({ "@type": "searchPublicChats", query }),
      username ? this.ask({ "@type": "searchPublicChat", username }) : undefined,
    ]);
    const found = [...(publicChats?.chat_ids ?? []).slice(0, mostPublicChats), ...(named ? [named.id] : [])];
    const keys = new Set(known.map((hit) => hit.key));
    // A person who was found among the contacts is that chat already.
    const isKnown = ({ key, chat }: ChatHit) => keys.has(key) || keys.has(`user ${chat.userId}`);
    const hits = (await this.chatHits(found)).filter((hit) => !isKnown(hit));
    return { hits, isWhole: publicChats !== undefined };
  }

  private async findMessages(query: string, tab: MessageTab): Promise<Answer> {
    const replies = await Promise.all(
      (["main", "archive"] as const).map((list) =>
        this.ask({
          "@type": "searchMessages",
          chat_list: ChatListRef.toTd(list),
          query,
          offset: "",
          limit: mostMessages,
          filter: SearchTab.filterOf(tab),
          min_date: 0,
          max_date: 0,
        }),
      ),
    );
    const hits = await Promise.all(
      replies
        .flatMap((reply) => (reply ? TDParse.messages(reply) : []))
        .map(async (message) => {
          const { chatId } = message;
          return chatId === undefined
            ? []
            : [SearchHit.message(message, chatId, await this.store.request(chatId))];
        }),
    );
    const unique = new Map(hits.flat().map((hit) => [hit.key, hit]));
    return {
      hits: [...unique.values()].sort((a, b) => b.date - a.date),
      isWhole: !replies.includes(undefined),
    };
  }

  private async chatHits(chatIds: readonly number[]) {
    const chats = await Promise.all([...new Set(chatIds)].map((chatId) => this.store.request(chatId)));
    return chats.flatMap((chat) => (chat ? [SearchHit.chat(chat)] : []));
  }

  private userHits(userIds: readonly number[]) {
    const people = [...new Set(userIds)].map((userId) => this.people.person(userId));
    return people.flatMap((person) => (person ? [SearchHit.user(person)] : []));
  }

  private ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | undefined> {
    return this.store.query(request).catch(() => undefined);
  }
}
