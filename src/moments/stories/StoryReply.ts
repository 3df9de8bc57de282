import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { messagePrice } from "../../chat/model/actions/messagePrice.ts";
import { type Delivery, deliver } from "../../chat/model/sending/deliver.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { Story } from "./Story.ts";

/** Takes an answer to a story into the chat with whoever posted it. */
export class StoryReply extends ChangeNotifier {
  readonly state = "here";
  isSending = false;

  constructor(
    private readonly td: TdAccount,
    private readonly story: Pick<Story, "chatId" | "id">,
  ) {
    super();
  }

  /** Undefined when the user doesn't want to pay for it. Fails when it is refused at once. */
  async send(
    text: string,
    agreesToStars: (stars: number) => Promise<boolean>,
  ): Promise<Delivery | undefined> {
    const { chatId, id } = this.story;
    this.setSending(true);
    try {
      const price = await messagePrice(this.td, chatId);
      if (!(await agreesToStars(price))) return undefined;
      return await deliver(this.td, {
        "@type": "sendMessage",
        chat_id: chatId,
        reply_to: { "@type": "inputMessageReplyToStory", story_poster_chat_id: chatId, story_id: id },
        options: { "@type": "messageSendOptions", paid_message_star_count: price },
        input_message_content: {
          "@type": "inputMessageText",
          text: { "@type": "formattedText", text, entities: [] },
        },
      });
    } finally {
      this.setSending(false);
    }
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.notifyListeners();
  }
}
