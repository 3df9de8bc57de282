import { conversationKey } from "../../model/conversationKey.ts";

/** Where the user left a chat: at this message, whose upper edge was `top` pixels below that of the view. */
export interface MessageAnchor {
  readonly messageId: number;
  readonly top: number;
}

/** Where the user left the chats and topics of an account, for as long as the program runs. */
export class ChatAnchors {
  private readonly anchors = new Map<string, MessageAnchor>();

  get(chatId: number, topicId?: number): MessageAnchor | undefined {
    return this.anchors.get(conversationKey(chatId, topicId));
  }

  /** Without an anchor the chat opens by what was read. */
  set(chatId: number, topicId: number | undefined, anchor: MessageAnchor | undefined): void {
    if (anchor) this.anchors.set(conversationKey(chatId, topicId), anchor);
    else this.anchors.delete(conversationKey(chatId, topicId));
  }
}
