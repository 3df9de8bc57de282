import type { MessageChecklist } from "../../../records/MessageChecklist.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { checklistTicks, withTicks } from "./checklistTicks.ts";

/** Ticks tasks of checklists at once; when Telegram refuses, the tasks are as Telegram has them. */
export class ChecklistMarks {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  async mark(messageId: number, taskId: number, isDone: boolean): Promise<void> {
    const { td, state } = this;
    const answer = checklistTicks(td, state.chatId, messageId).choose({ [taskId]: isDone });
    this.show(messageId);
    try {
      await answer;
    } catch (error) {
      const ids = { chat_id: state.chatId, message_id: messageId };
      const message = await td.ask({ "@type": "getMessage", ...ids });
      this.show(messageId, (message && TDParse.message(message))?.checklist);
      throw error;
    }
  }

  private show(messageId: number, told?: MessageChecklist): void {
    const { state, td } = this;
    const isShown = state.window.change(messageId, (message) =>
      withTicks(told ? { ...message, checklist: told } : message, td, state.chatId),
    );
    if (isShown) state.notifyListeners();
  }
}
