import type * as td from "../../protocol/generated/td.ts";
import { withTimeout } from "../base/timing.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { DailySummaryPosting } from "./DailySummaryStore.ts";
import { isDailyCaption } from "./dailyCaption.ts";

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

/** One day's post in a chat, from one account. */
export class DailyPost {
  constructor(
    private readonly account: TdAccount,
    private readonly outbox: PostOutbox,
    private readonly chatId: number,
    private readonly posting: DailySummaryPosting,
  ) {}

  /** Resolves when Telegram has it. Any error but `PostRefused` leaves open what became of it. */
  async send(photo: td.inputPhoto$Input): Promise<void> {
    const caption = { "@type": "formattedText", text: this.posting.caption, entities: [] } as const;
    try {
      const { arrived } = await this.outbox.deliver({ "@type": "inputMessagePhoto", photo, caption });
      await withTimeout(arrived, deliveryLimitMs);
    } catch (error) {
      throw error instanceof TdError ? new PostRefused(error.message) : error;
    }
  }

  /** What became of it, when nobody noted that. One that failed for good is deleted. */
  async find(): Promise<"sent" | "pending" | "absent"> {
    if (this.outbox.has(this.posting.caption)) return "pending";
    const mine = [...(await this.latest()), ...(await this.photosSince())].filter((one) => this.isMine(one));
    if (mine.some(({ sending_state: state }) => !state)) return "sent";
    if (mine.some(({ sending_state: state }) => state?.["@type"] === "messageSendingStatePending"))
      return "pending";
    if (mine.length > 0) await this.delete(mine.map(({ id }) => id));
    return "absent";
  }

  private async delete(message_ids: number[]): Promise<void> {
    await this.account.query({ "@type": "deleteMessages", chat_id: this.chatId, message_ids, revoke: true });
  }

  private isMine({ content, date, is_outgoing, is_channel_post }: td.message): boolean {
    return (
      content["@type"] === "messagePhoto" &&
      (content.caption.text === this.posting.caption || isDailyCaption(content.caption.text)) &&
      date >= this.posting.since &&
      (is_outgoing || is_channel_post)
    );
  }

  /** Among them are those that still wait on this machine. */
  private async latest(): Promise<td.message[]> {
    const { messages } = await this.account.query({
      "@type": "getChatHistory",
      chat_id: this.chatId,
      from_message_id: 0,
      offset: 0,
      limit: pageSize,
      only_local: false,
    });
    return messages.filter((message) => message !== null) as td.message[];
  }

  private async photosSince(): Promise<td.message[]> {
    const found: td.message[] = [];
    for (let from = 0; ; ) {
      const page = await this.account.query({
        "@type": "searchChatMessages",
        chat_id: this.chatId,
        query: "",
        filter: { "@type": "searchMessagesFilterPhoto" },
        from_message_id: from,
        offset: 0,
        limit: pageSize,
      });
      found.push(...page.messages);
      from = page.next_from_message_id;
      const last = page.messages.at(-1);
      if (!from || (last && last.date < this.posting.since)) return found;
    }
  }
}
