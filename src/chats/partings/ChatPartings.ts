import type { People } from "../../people/People.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { ChatTable } from "../store/ChatTable.ts";
import { clearingQuestion } from "./clearingQuestion.ts";
import { deletionQuestion } from "./deletionQuestion.ts";
import { leavingQuestion } from "./leavingQuestion.ts";
import type { Question } from "./Question.ts";

/**
 * Leaving, clearing and deleting chats, and what to ask before: it says what is lost, and for whom. Everything fails
 * when Telegram refuses it.
 */
export class ChatPartings {
  constructor(
    private readonly td: Pick<TdAccount, "ask" | "query" | "emitLocalUpdate">,
    private readonly people: People,
    private readonly table: ChatTable,
  ) {}

  /** An owner is told who comes next, which Telegram has to be asked for. */
  leavingQuestion(chat: ChatSummary): Promise<Question> {
    return leavingQuestion(chat, this.td, this.people);
  }

  clearingQuestion(chat: ChatSummary): Question {
    return clearingQuestion(chat);
  }

  deletionQuestion(chat: ChatSummary): Question {
    return deletionQuestion(chat);
  }

  async leave(chatId: number): Promise<void> {
    await this.td.query({ "@type": "leaveChat", chat_id: chatId });
    this.td.emitLocalUpdate({ "@type": "zelkChatLeft", chat_id: chatId });
  }

  /** Deletes what was written, for the user alone; the chat stays. */
  async clearHistory(chatId: number): Promise<void> {
    const before = this.td.ask({ "@type": "getChat", chat_id: chatId });
    await this.deleteHistory(chatId, { isChatRemoved: false });
    const last_message_id = (await before)?.last_message?.id ?? 0;
    this.td.emitLocalUpdate({ "@type": "zelkChatHistoryCleared", chat_id: chatId, last_message_id });
  }

  /** The chat goes with all that was written, for the user alone. */
  deleteChat(chatId: number): Promise<void> {
    return this.deleteHistory(chatId, { isChatRemoved: true });
  }

  /** By the first way that works. */
  async deleteSecretChat(chatId: number): Promise<void> {
    const chat = await this.td.query({ "@type": "getChat", chat_id: chatId }).catch(() => undefined);
    const secretChatId = TdJson.integer(chat?.type, "secret_chat_id");
    await this.td
      .query({ "@type": "deleteChat", chat_id: chatId })
      .catch(() => this.deleteHistory(chatId, { isChatRemoved: true, isForAll: true }))
      .catch(() => this.deleteHistory(chatId, { isChatRemoved: true }));
    if (secretChatId !== undefined) {
      void this.td.ask({ "@type": "closeSecretChat", secret_chat_id: secretChatId });
    }
    this.td.emitLocalUpdate({ "@type": "zelkSecretChatDeleted", chat_id: chatId });
    this.table.setRemoved(chatId, true);
    this.td.emitLocalUpdate({
      "@type": "updateChatRemovedFromList",
      chat_id: chatId,
      chat_list: { "@type": "chatListMain" },
    });
  }

  private async deleteHistory(
    chatId: number,
    { isChatRemoved, isForAll = false }: { isChatRemoved: boolean; isForAll?: boolean },
  ): Promise<void> {
    await this.td.query({
      "@type": "deleteChatHistory",
      chat_id: chatId,
      remove_from_chat_list: isChatRemoved,
      revoke: isForAll,
    });
  }
}
