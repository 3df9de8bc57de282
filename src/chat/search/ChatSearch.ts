import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import { searchChat } from "../../tdlib/searchChat.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { topicAddress } from "../model/topicAddress.ts";

const pauseMs = 350;
const mostResults = 50;

/** Searches one chat for what is typed, once the typing pauses. */
export class ChatSearch extends ChangeNotifier {
  /** As it was typed. */
  query = "";
  /** The newest first. */
  results: readonly ChatMessage[] = [];
  /** An answer for what is typed is still to come. */
  isWaiting = false;
  /** Why there is none. */
  error: unknown;
  private readonly searching = new LatestRun();

  constructor(
    private readonly td: TdAccount,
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
    this.isWaiting = query.trim() !== "";
    this.searching.cancel();
    if (this.isWaiting) this.searching.after(pauseMs, (isLatest) => this.search(isLatest));
    else this.results = [];
    this.notifyListeners();
  }

  retry(): void {
    this.type(this.query);
  }

  private async search(isLatest: () => boolean): Promise<void> {
    let results: readonly ChatMessage[] = [];
    let failure: unknown;
    try {
      const found = await searchChat(this.td, {
        chat_id: this.chatId,
        ...topicAddress(this.topicId),
        query: this.query,
        limit: mostResults,
        filter: { "@type": "searchMessagesFilterEmpty" },
      });
      results = TDParse.messages(found);
    } catch (error) {
      failure = error;
    }
    if (!isLatest()) return;
    this.isWaiting = false;
    this.error = failure;
    this.results = results;
    this.notifyListeners();
  }
}
