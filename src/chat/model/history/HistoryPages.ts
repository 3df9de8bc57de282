import { sameData } from "../../../base/sameData.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { chatHistory } from "../../../tdlib/chatHistory.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { Restriction } from "./Restriction.ts";

const pageSize = 40;
/** TDLib's own limit, and how many such pages of the whole forum are searched for a quiet topic's messages. */
const localPage = 100;
const mostLocalPages = 8;

interface PageRequest {
  /** 0 for the newest messages. */
  readonly from: number;
  /** Below 0: the page holds `from` and that many less one newer messages. */
  readonly offset?: number;
  readonly limit: number;
}

/** A page, the newest message first, or why there is none. */
export interface PageAnswer {
  readonly page?: ChatMessage[];
  readonly error?: unknown;
}

interface NextPage extends PageAnswer {
  /** Telegram itself says that there are no more messages that way. */
  readonly isLast?: boolean;
}

export function nextRequest(side: "older" | "newer", from: number): PageRequest {
  // A page of newer messages begins with the one that is known.
  return side === "older" ? { from, limit: pageSize } : { from, offset: -pageSize - 1, limit: pageSize + 1 };
}

/** Fetches pages of the open chat, or of its open topic. */
export class HistoryPages {
  private prepared: { readonly request: PageRequest; readonly page: Promise<ChatMessage[]> } | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly restriction: Restriction,
  ) {}

  /** Asks this device now for what `local` will want soon. */
  prepare(request: PageRequest): void {
    this.prepared = { request, page: this.local(request) };
  }

  /** The messages next to one: those on this device, else Telegram's. Before 0 are the newest. */
  async next(side: "older" | "newer", from: number): Promise<NextPage> {
    const request = nextRequest(side, from);
    const isNext = ({ id }: ChatMessage) => from === 0 || (side === "older" ? id < from : id > from);
    const local = (await this.local(request)).filter(isNext);
    // What was never sent isn't in the chat's history, so nothing goes on from it.
    if (local.some(ChatMessage.isSent)) return { page: local };
    const { page, error } = await this.remote(request);
    const next = page?.filter(isNext);
    return { page: next, error, isLast: next && !next.some(ChatMessage.isSent) };
  }

  /** As Telegram has them now. */
  newest(): Promise<PageAnswer> {
    return this.remote({ from: 0, limit: pageSize });
  }

  /** What is on this device; it may be less than there is. */
  async local(request: PageRequest): Promise<ChatMessage[]> {
    const { prepared } = this;
    this.prepared = undefined;
    if (prepared && sameData(prepared.request, request)) return prepared.page;
    const { page = [] } = await this.answer(() =>
      this.state.topicId === undefined ? this.ofChat(request, true) : this.localOfTopic(request),
    );
    return page;
  }

  /** Telegram is asked for what isn't on this device. */
  remote(request: PageRequest): Promise<PageAnswer> {
    return this.answer(() =>
      this.state.topicId === undefined ? this.ofChat(request, false) : this.ofTopic(request),
    );
  }

  private async answer(ask: () => Promise<ChatMessage[]>): Promise<PageAnswer> {
    try {
      return { page: await ask() };
    } catch (error) {
      this.restriction.noteError(error);
      return { error };
    }
  }

  private async ofChat(request: PageRequest, only_local: boolean): Promise<ChatMessage[]> {
    const messages = await chatHistory(this.td, {
      "@type": "getChatHistory",
      ...this.parameters(request),
      only_local,
    });
    return TDParse.messages({ messages });
  }

  private async ofTopic(request: PageRequest): Promise<ChatMessage[]> {
    const answer = await this.td.query({
      "@type": "getForumTopicHistory",
      forum_topic_id: this.state.topicId!,
      ...this.parameters(request),
    });
    return TDParse.messages(answer);
  }

  private parameters({ from, offset = 0, limit }: PageRequest) {
    return { chat_id: this.state.chatId, from_message_id: from, offset, limit };
  }

  /** TDLib's database gives the messages of all topics together. */
  private async localOfTopic({ from, offset = 0, limit }: PageRequest): Promise<ChatMessage[]> {
    const found: ChatMessage[] = [];
    // As much of the longer page is newer than that.
    const newer = Math.max(1 - localPage, Math.round((offset * localPage) / limit));
    let next = { from, offset: newer, limit: localPage };
    for (let pages = 0; pages < mostLocalPages; pages++) {
      const page = await this.ofChat(next, true);
      found.push(...page.filter((message) => this.state.isHere(message)));
      const last = page.at(-1);
      // Pages that hold newer messages too aren't continued: what follows them isn't next to them.
      if (!last || last.id === next.from || found.length >= limit || offset < 0) break;
      next = { from: last.id, offset: 0, limit: localPage };
    }
    return found;
  }
}
