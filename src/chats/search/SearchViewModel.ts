import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { delay } from "../../base/timing.ts";
import type { Contacts } from "../../people/Contacts.ts";
import type { People } from "../../people/People.ts";
import { followMessages, type Renew } from "../../records/followMessages.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { FoundChats } from "./FoundChats.ts";
import { FoundMessages } from "./FoundMessages.ts";
import { renewHits } from "./renewHits.ts";
import type { SearchHit } from "./SearchHit.ts";
import type { MessageTab, SearchTab } from "./SearchTab.ts";

/** Whoever types faster than Telegram answers makes it wait for a pause: it limits how often one may search. */
const typingPauseMs = 150;

const none: readonly SearchHit[] = [];

/** What the search screen found, for each of its tabs. Only the latest search may show anything. */
export class SearchViewModel extends ChangeNotifier {
  private readonly results = new Map<SearchTab, readonly SearchHit[]>();
  private readonly loading = new Set<SearchTab>();
  private readonly failed = new Set<SearchTab>();
  /** What they show is still for what was typed before. */
  private readonly stale = new Set<SearchTab>();
  /** Where older messages of the latest search come from. */
  private readonly messages = new Map<SearchTab, FoundMessages>();
  private readonly searching = new LatestRun();
  /** Searches that Telegram hasn't answered. */
  private unanswered = 0;
  private readonly connections = new DisposableStore();

  constructor(
    private readonly store: ChatStore,
    private readonly people: People,
    private readonly contacts?: Contacts,
  ) {
    super();
    const { unwanted, updates } = store;
    this.connections.add(followMessages(updates, (renew) => this.renew(renew)));
    const withoutUnwanted: Renew = (messages) => messages.filter((message) => !unwanted.has(message));
    this.connections.add(unwanted.addListener(() => this.renew(withoutUnwanted)));
  }

  override dispose(): void {
    this.connections.dispose();
    this.searching.cancel();
    super.dispose();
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

  isStale(tab: SearchTab): boolean {
    return this.stale.has(tab);
  }

  search(text: string, tab: SearchTab): void {
    const query = text.trim();
    this.searching.cancel();
    this.failed.delete(tab);
    this.messages.delete(tab);
    if (query === "" && tab === "chats") {
      this.results.set(tab, none);
      this.loading.delete(tab);
      this.stale.delete(tab);
    } else {
      this.loading.add(tab);
      this.stale.add(tab);
      void (tab === "chats" ? this.findChats(query) : this.findMessages(query, tab));
    }
    this.notifyListeners();
  }

  /** Older messages, when there are any; also those that couldn't be had before. */
  loadMore(tab: SearchTab): void {
    const messages = this.messages.get(tab);
    if (!messages || messages.isComplete || this.loading.has(tab)) return;
    this.loading.add(tab);
    this.failed.delete(tab);
    this.notifyListeners();
    void this.addMessages(messages, tab, this.searching.watch());
  }

  private renew(renew: Renew): void {
    for (const messages of this.messages.values()) messages.renew(renew);
    for (const [tab, hits] of this.results) {
      const renewed = renewHits(hits, renew, this.store.unwanted);
      if (renewed === hits) continue;
      this.results.set(tab, renewed);
      this.notifyListeners();
      // Nobody could scroll to the end of what is left.
      if (renewed.length === 0) this.loadMore(tab);
    }
  }

  private async findChats(query: string): Promise<void> {
    const isWanted = this.searching.watch();
    const chats = new FoundChats(query, this.store, this.people, this.contacts);
    chats.lookHere();
    if (chats.hits.length > 0) this.show("chats", chats.hits);
    await chats.askLibrary();
    if (isWanted()) this.show("chats", chats.hits);
    if (await this.isAnswered(isWanted, () => chats.askTelegram(isWanted)))
      this.finish("chats", chats.hits, chats.hasFailed);
  }

  private async findMessages(query: string, tab: MessageTab): Promise<void> {
    const isWanted = this.searching.watch();
    const messages = new FoundMessages(this.store, query, tab);
    let hits = none;
    const ask = async () => {
      hits = await messages.next(isWanted);
    };
    if (!(await this.isAnswered(isWanted, ask))) return;
    this.messages.set(tab, messages);
    this.finish(tab, hits, messages.hasFailed);
  }

  private async addMessages(messages: FoundMessages, tab: SearchTab, isWanted: () => boolean): Promise<void> {
    const hits = await messages.next(isWanted);
    if (isWanted()) this.finish(tab, [...this.resultsFor(tab), ...hits], messages.hasFailed);
  }

  /** Asks Telegram once the typing pauses; false when something else is searched by then. */
  private async isAnswered(isWanted: () => boolean, ask: () => Promise<void>): Promise<boolean> {
    if (this.unanswered > 0) await delay(typingPauseMs);
    if (!isWanted()) return false;
    this.unanswered += 1;
    await ask();
    this.unanswered -= 1;
    return isWanted();
  }

  private finish(tab: SearchTab, hits: readonly SearchHit[], hasFailed: boolean): void {
    this.loading.delete(tab);
    if (hasFailed) this.failed.add(tab);
    this.show(tab, hits);
  }

  private show(tab: SearchTab, hits: readonly SearchHit[]): void {
    this.stale.delete(tab);
    this.results.set(tab, hits);
    this.notifyListeners();
  }
}
