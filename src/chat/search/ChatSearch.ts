import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import { searchChat } from "../../tdlib/searchChat.ts";
import { topicAddress } from "../model/topicAddress.ts";

const pauseMs = 350;
const pageSize = 50;

/** Searches one chat for what is typed, once the typing pauses, and goes on to older messages. */
export class ChatSearch extends ChangeNotifier {
  /** As it was typed. */
  query = "";
  /** The newest first. */
  results: readonly ChatMessage[] = [];
  /** An answer for what is typed is still to come. */
  isWaiting = false;
  /** Why there is none. */
  error: unknown;
  /** The results are those for what is typed. */
  isCurrent = false;
  /** Where the next page begins; empty after the last one. */
  private next = "";
  private readonly searching = new LatestRun();

  constructor(
    private readonly account: Pick<Account, "td" | "unwanted">,
    private readonly chatId: number,
    private readonly topicId?: number,
  ) {
    super();
  }

  override dispose(): void {
    this.searching.cancel();
    super.dispose();
  }

  type(query: string): void {
    this.query = query;
    this.error = undefined;
    this.isCurrent = false;
    this.next = "";
    this.isWaiting = query.trim() !== "";
    this.searching.cancel();
    if (this.isWaiting) this.searching.after(pauseMs, (isLatest) => this.search(isLatest));
    else this.results = [];
    this.notifyListeners();
  }

  /** The next page, unless there is none or it is on its way; a failed one only when the user wants it. */
  loadMore(): void {
    if (this.isWaiting || this.error !== undefined || !this.isCurrent || this.next === "") return;
    this.retry();
  }

  retry(): void {
    this.error = undefined;
    this.isWaiting = true;
    void this.searching.begin((isLatest) => this.search(isLatest));
    this.notifyListeners();
  }

  private async search(isLatest: () => boolean): Promise<void> {
    let found: readonly ChatMessage[] = [];
    let { next } = this;
    let failure: unknown;
    try {
      // A page may be empty though older messages fit.
      do {
        const page = await searchChat(this.account.td, this.question, next);
        found = TDParse.messages(page).filter((message) => !this.account.unwanted.has(message));
        next = page.next;
      } while (found.length === 0 && next !== "" && isLatest());
    } catch (error) {
      failure = error;
    }
    if (!isLatest()) return;
    this.isWaiting = false;
    this.error = failure;
    this.next = next;
    this.results = this.isCurrent ? [...this.results, ...found] : found;
    this.isCurrent = true;
    this.notifyListeners();
  }

  private get question() {
    return {
      chat_id: this.chatId,
      ...topicAddress(this.topicId),
      query: this.query,
      limit: pageSize,
      filter: { "@type": "searchMessagesFilterEmpty" },
    } as const;
  }
}
