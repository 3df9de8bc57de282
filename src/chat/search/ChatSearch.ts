import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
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
  hasFailed = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Answers to older questions are dropped. */
  private latest = 0;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly topicId?: number,
  ) {
    super();
  }

  override dispose(): void {
    clearTimeout(this.timer);
    this.latest += 1;
    super.dispose();
  }

  type(query: string): void {
    this.query = query;
    this.latest += 1;
    this.hasFailed = false;
    this.isWaiting = query.trim() !== "";
    clearTimeout(this.timer);
    if (this.isWaiting) this.timer = setTimeout(() => void this.search(), pauseMs);
    else this.results = [];
    this.notifyListeners();
  }

  retry(): void {
    this.type(this.query);
  }

  private async search(): Promise<void> {
    const question = this.latest;
    const found = await searchChat(this.td, {
      chat_id: this.chatId,
      ...topicAddress(this.topicId),
      query: this.query,
      limit: mostResults,
      filter: { "@type": "searchMessagesFilterEmpty" },
    }).then(TDParse.messages, () => undefined);
    if (question !== this.latest) return;
    this.isWaiting = false;
    this.hasFailed = found === undefined;
    this.results = found ?? [];
    this.notifyListeners();
  }
}
