import { PagedList } from "../../base/PagedList.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import type { MessageReactionUser } from "../model/records/MessageReactionUser.ts";

/** Who gave one reaction of a message, the last ones first. */
export class ReactionUserPages extends PagedList<MessageReactionUser> {
  constructor(
    private readonly model: ChatViewModel,
    private readonly message: ChatMessage,
    private readonly reaction: MessageReaction,
  ) {
    super();
    this.connections.add(
      model.account.td.updates.listen((update) => {
        if (update["@type"] !== "updateMessageInteractionInfo") return;
        if (update.chat_id === model.chatId && update.message_id === message.id) this.renew();
      }),
    );
  }

  protected async loadPage() {
    return { items: await this.model.reactionUsers(this.message, this.reaction), isLast: true };
  }

  protected override keyOf({ id }: MessageReactionUser): number {
    return id;
  }
}
