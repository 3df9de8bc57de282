import { TdError } from "../../../tdlib/TdError.ts";
import type { WritingOwner } from "./DraftKeeper.ts";
import { movePictures } from "./movePictures.ts";
import { unfinishedForm, unfinishedPlaces } from "./UnfinishedForm.ts";
import { Writing } from "./Writing.ts";

/** Comments that the user began on messages of a chat. */
export class UnfinishedComments {
  constructor(
    private readonly account: WritingOwner,
    private readonly chatId: number,
  ) {}

  /** What was to be said to messages that are gone still belongs to the user: it goes on in the field of the chat. */
  release(messageIds: readonly number[]): void {
    for (const place of this.places) if (messageIds.includes(place.messageId)) void this.move(place);
  }

  /** Messages may have been deleted while the program was closed. */
  async releaseLost(): Promise<void> {
    const { chatId, account } = this;
    for (const message_id of new Set(this.places.map(({ messageId }) => messageId))) {
      const request = { "@type": "getMessage", chat_id: chatId, message_id } as const;
      const failure = await account.td.query(request).then(
        () => {},
        (error: unknown) => error,
      );
      if (TdError.saysDeleted(failure)) this.release([message_id]);
    }
  }

  private get places() {
    return (["comment", "pictures"] as const)
      .flatMap((kind) => unfinishedPlaces(this.account.td, kind))
      .flatMap(({ chatId, topicId, messageId = 0 }) =>
        // Those of stories are negative.
        chatId === this.chatId && messageId > 0 ? [{ chatId, topicId, messageId }] : [],
      );
  }

  private async move(from: { readonly topicId?: number; readonly messageId: number }): Promise<void> {
    const { account, chatId } = this;
    const comment = unfinishedForm(account.td, "comment", { ...from, chatId });
    // Whoever is writing it sees what became of the message when they send it.
    await comment.whenFree();
    const isTopicGone = from.topicId !== undefined && account.topics.of(chatId).wasDeleted(from.topicId);
    const topicId = isTopicGone ? undefined : from.topicId;
    Writing.of(account, chatId, topicId).takeOver(() => {
      const { content } = comment;
      comment.keep(undefined);
      return content;
    });
    movePictures(account.td, { ...from, chatId }, { chatId, topicId });
  }
}
