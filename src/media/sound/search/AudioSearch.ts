import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { LatestRun } from "../../../base/LatestRun.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import { TDParse } from "../../../records/TDParse.ts";

const typingMs = 350;

/** Looks for music in all chats of an account while the user types. */
export class AudioSearch extends ChangeNotifier {
  query = "";
  isLoading = false;
  /** The last search failed; what an earlier one found is still there. */
  hasFailed = false;
  results: readonly ChatMessage[] = [];
  /** What `results` are for, and where those that follow begin; empty after the last ones. */
  private page = { query: "", next: "" };
  private readonly chats = new Map<number, ChatSummary | undefined>();
  private readonly searching = new LatestRun();

  constructor(private readonly account: Pick<Account, "chats" | "td">) {
    super();
  }

  override dispose(): void {
    this.searching.cancel();
    super.dispose();
  }

  /** The chat that a message was found in, once it is known. */
  chatOf({ chatId = 0 }: ChatMessage): ChatSummary | undefined {
    return this.chats.get(chatId);
  }

  type(query: string): void {
    this.query = query;
    this.searching.cancel();
    if (query.trim() === "") {
      this.isLoading = false;
      this.hasFailed = false;
      this.results = [];
    } else {
      this.isLoading = true;
      this.searching.after(typingMs, () => this.search());
    }
    this.notifyListeners();
  }

  /** Doesn't wait for the user to go on typing. */
  async search(): Promise<void> {
    const query = this.query.trim();
    if (query !== "") await this.searching.begin((isLatest) => this.show(query, "", isLatest));
  }

  /** What follows; after a failure only when the user wants it. */
  async loadMore(): Promise<void> {
    if (!this.isLoading && !this.hasFailed && this.page.next !== "") await this.retry();
  }

  async retry(): Promise<void> {
    const { query, next } = this.page;
    if (query !== this.query.trim() || next === "") await this.search();
    else await this.searching.begin((isLatest) => this.show(query, next, isLatest));
  }

  private async show(query: string, start: string, isLatest: () => boolean): Promise<void> {
    this.isLoading = true;
    this.hasFailed = false;
    this.notifyListeners();
    const found = await this.find(query, start, isLatest).catch(() => undefined);
    if (!isLatest()) return;
    this.isLoading = false;
    this.hasFailed = found === undefined;
    if (found) {
      this.results = start === "" ? found.messages : [...this.results, ...found.messages];
      this.page = { query, next: found.next };
    } else showToast("audioSearchFailed");
    this.notifyListeners();
    for (const chatId of new Set(found?.messages.map((message) => message.chatId!)))
      void this.nameChat(chatId);
  }

  /** The next page that isn't empty. */
  private async find(query: string, start: string, isWanted: () => boolean) {
    let next = start;
    let messages: readonly ChatMessage[];
    do {
      const answer = await this.account.td.query({
        "@type": "searchMessages",
        query,
        offset: next,
        limit: 50,
        filter: { "@type": "searchMessagesFilterAudio" },
        min_date: 0,
        max_date: 0,
      });
      messages = TDParse.messages(answer).filter(({ chatId, music }) => chatId !== undefined && music);
      next = answer.next_offset ?? "";
    } while (messages.length === 0 && next !== "" && isWanted());
    return { messages, next };
  }

  private async nameChat(chatId: number): Promise<void> {
    if (this.chats.has(chatId)) return;
    this.chats.set(chatId, undefined);
    this.chats.set(chatId, await this.account.chats.request(chatId));
    this.notifyListeners();
  }
}
