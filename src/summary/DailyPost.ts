import type * as td from "../../protocol/generated/td.ts";
import { withTimeout } from "../base/timing.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { DailySummaryPosting } from "./DailySummaryStore.ts";
import { isDailySummary } from "./isDailySummary.ts";

/** The outbox goes on after that: the post is looked for later. */
const deliveryLimitMs = 5 * 60_000;
const pageSize = 100;

/** What the user sends to the chat and Telegram doesn't have yet. */
export interface PostOutbox {
  /** Resolves when TDLib took it, then when Telegram did. What is refused is gone from the chat. */
  deliver(content: td.inputMessagePhoto$Input): Promise<{ readonly arrived: Promise<unknown> }>;
  /** Something with this caption is on its way, maybe since an earlier run. */
  has(caption: string): boolean;
}

/** Telegram didn't take the post, and nothing of it is left: it can be sent anew. */
export class PostRefused extends TdError {
  constructor(reason: string) {
    super(400, reason);
  }
}

/** The daily post of one chat, from one account. */
export class DailyPost {
  constructor(
    private readonly account: TdAccount,
    private readonly outbox: PostOutbox,
    private readonly chatId: number,
    /** The small group that the chat was before. */
    private readonly formerId?: number,
  ) {}

  /** Resolves when Telegram has it. Any error but `PostRefused` leaves open what became of it. */
  async send(photo: td.inputPhoto$Input, text: string): Promise<void> {
    const caption = { "@type": "formattedText", text, entities: [] } as const;
    try {
      const { arrived } = await this.outbox.deliver({ "@type": "inputMessagePhoto", photo, caption });
      await withTimeout(arrived, deliveryLimitMs);
    } catch (error) {
      throw error instanceof TdError ? new PostRefused(error.message) : error;
    }
  }

  /**
   * What became of it when nobody noted that, as in data that come from a backup, or when the user has another machine. One
   * that failed for good is deleted.
   */
  async find({ since, caption }: DailySummaryPosting): Promise<"sent" | "pending" | "absent"> {
    if (this.outbox.has(caption)) return "pending";
    const photos = await this.photosSince(since, this.chatId);
    // Its user may have deleted it.
    if (this.formerId) photos.push(...(await this.photosSince(since, this.formerId).catch(() => [])));
    const mine = photos.filter((one) => one.date >= since && isOwn(one) && isDailySummary(one));
    if (mine.some(({ sending_state: state }) => !state)) return "sent";
    if (mine.some(({ sending_state: state }) => state?.["@type"] === "messageSendingStatePending"))
      return "pending";
    for (const { chat_id, id } of mine)
      await this.account.query({ "@type": "deleteMessages", chat_id, message_ids: [id], revoke: true });
    return "absent";
  }

  /** Among the latest messages are those that still wait on this machine. */
  private async photosSince(since: number, chat_id: number): Promise<td.message[]> {
    const { messages } = await this.account.query({
      "@type": "getChatHistory",
      chat_id,
      from_message_id: 0,
      offset: 0,
      limit: pageSize,
      only_local: false,
    });
    const found = messages.filter((message) => message !== null);
    for (let from = 0; ; ) {
      const page = await this.account.query({
        "@type": "searchChatMessages",
        chat_id,
        query: "",
        filter: { "@type": "searchMessagesFilterPhoto" },
        from_message_id: from,
        offset: 0,
        limit: pageSize,
      });
      found.push(...page.messages);
      from = page.next_from_message_id;
      const last = page.messages.at(-1);
      if (!from || (last && last.date < since)) return found;
    }
  }
}

const isOwn = ({ is_outgoing, is_channel_post }: td.message) => is_outgoing || is_channel_post;
