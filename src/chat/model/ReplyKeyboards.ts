import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";

/**
 * The answers that bots offer in place of writing, for all chats of an account. They are known before a chat opens, so
 * that nothing moves then.
 */
export class ReplyKeyboards extends ChangeNotifier {
  /** The message whose keyboard is in force, if any, of each chat that had one. */
  private readonly setters = new Map<number, ChatMessage | undefined>();

  constructor(private readonly td: Pick<TdAccount, "ask" | "updates">) {
    super();
    td.updates.listen((update) => handle(this.handlers, update));
  }

  setterIn(chatId: number): ChatMessage | undefined {
    return this.setters.get(chatId);
  }

  /** One of its buttons was pressed. */
  use(chatId: number): void {
    const setter = this.setters.get(chatId);
    if (!setter?.replyKeyboard?.isOneTime) return;
    this.set(chatId, undefined);
    void this.td.ask({ "@type": "deleteChatReplyMarkup", chat_id: chatId, message_id: setter.id });
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewChat: ({ chat }) => {
      if (chat.reply_markup_message_id > 0) void this.load(chat.id, chat.reply_markup_message_id);
    },
    updateChatReplyMarkup: ({ chat_id, reply_markup_message: message }) =>
      this.set(chat_id, message && TDParse.message(message)),
  };

  private async load(chat_id: number, message_id: number): Promise<void> {
    const message = await this.td.ask({ "@type": "getMessage", chat_id, message_id });
    // What was told meanwhile is newer.
    if (message && !this.setters.has(chat_id)) this.set(chat_id, TDParse.message(message));
  }

  private set(chatId: number, setter: ChatMessage | undefined): void {
    this.setters.set(chatId, setter);
    this.notifyListeners();
  }
}
