import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { messagePrice } from "../../chat/model/actions/messagePrice.ts";
import type { OutboxOwner } from "../../chat/model/outbox/ChatOutbox.ts";
import { type Delivery, deliver } from "../../chat/model/outbox/deliver.ts";
import { contents } from "../../chat/model/sending/contents.ts";
import type { Story } from "./Story.ts";

/** Takes an answer to a story into the chat with whoever posted it. */
export class StoryReply extends ChangeNotifier {
  constructor(
    private readonly account: OutboxOwner,
    private readonly story: Pick<Story, "chatId" | "id">,
  ) {
    super();
  }

  /** As that of a `MessageThread`. */
  async send(
    text: string,
    agreesToStars: (stars: number) => Promise<boolean>,
    hasLeft = () => {},
  ): Promise<Delivery | undefined> {
    const { chatId, id } = this.story;
    const price = await messagePrice(this.account.td, chatId);
    if (!(await agreesToStars(price))) return undefined;
    const content = contents.text({ text, entities: [] });
    const delivery = deliver(this.account, chatId, [content], price, { storyId: id });
    hasLeft();
    return delivery;
  }
}
