import type * as td from "../../protocol/generated/td.ts";
import { Deferred } from "../base/Deferred.ts";
import { withTimeout } from "../base/timing.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { DailySummaryPosting } from "./DailySummaryStore.ts";

/** TDLib goes on trying after that: the post is looked for later. */
const deliveryLimitMs = 5 * 60_000;
const pageSize = 100;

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
    private readonly chatId: number,
    private readonly posting: DailySummaryPosting,
  ) {}

  /** Resolves when Telegram has it. Any error but `PostRefused` leaves open what became of it. */
  async send(photo: td.inputPhoto$Input): Promise<void> {
    const outcomes = new Map<number, td.updateMessageSendFailed | null>();
    const delivered = new Deferred<td.updateMessageSendFailed | null>();
    let sentId = 0;
    const listening = this.account.updates.listen((update) => {
      const isFailure = update["@type"] === "updateMessageSendFailed";
      if (!isFailure && update["@type"] !== "updateMessageSendSucceeded") return;
      outcomes.set(update.old_message_id, isFailure ? update : null);
      if (update.old_message_id === sentId) delivered.resolve(isFailure ? update : null);
    });
    try {
      sentId = (await this.post(photo)).id;
      const early = outcomes.get(sentId);
      if (early !== undefined) delivered.resolve(early);
      const failure = await withTimeout(delivered.promise, deliveryLimitMs);
      if (!failure) return;
      await this.delete([failure.message.id]);
      throw new PostRefused(failure.error.message);
    } finally {
      listening.dispose();
    }
  }

  /** What became of it, when nobody noted that. One that failed for good is deleted. */
  async find(): Promise<"sent" | "pending" | "absent"> {
    const mine = [...(await this.latest()), ...(await this.photosSince())].filter((one) => this.isMine(one));
    if (mine.some(({ sending_state: state }) => !state)) return "sent";
    if (mine.some(({ sending_state: state }) => state?.["@type"] === "messageSendingStatePending"))
      return "pending";
    if (mine.length > 0) await this.delete(mine.map(({ id }) => id));
    return "absent";
  }

  private async post(photo: td.inputPhoto$Input) {
    const { caption } = this.posting;
    try {
      return await this.account.query({
        "@type": "sendMessage",
        chat_id: this.chatId,
        input_message_content: {
          "@type": "inputMessagePhoto",
          photo,
          caption: { "@type": "formattedText", text: caption, entities: [] },
        },
      });
    } catch (error) {
      throw error instanceof TdError ? new PostRefused(error.message) : error;
    }
  }

  private async delete(message_ids: number[]): Promise<void> {
    await this.account.query({ "@type": "deleteMessages", chat_id: this.chatId, message_ids, revoke: true });
  }

  private isMine({ content, date, is_outgoing, is_channel_post }: td.message): boolean {
    return (
      content["@type"] === "messagePhoto" &&
      content.caption.text === this.posting.caption &&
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
