import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/**
 * Ticks tasks of checklists at once. Requests for one task follow each other, so that quick taps end at the last one;
 * when Telegram refuses, the task is as Telegram has it.
 */
export class ChecklistMarks {
  /** What the user wants of the tasks that are being sent. */
  private readonly wanted = new Map<string, boolean>();

  constructor(
    private readonly state: ConversationState,
    private readonly td: Pick<TdAccount, "query">,
  ) {}

  async mark(messageId: number, taskId: number, isDone: boolean): Promise<void> {
    const key = `${messageId} ${taskId}`;
    const isUnderWay = this.wanted.has(key);
    this.wanted.set(key, isDone);
    this.show(messageId, taskId, isDone);
    if (isUnderWay) return;
    let known = !isDone;
    try {
      for (let next = isDone; next !== known; next = this.wanted.get(key) ?? known) {
        await this.send(messageId, taskId, next);
        known = next;
      }
    } finally {
      this.wanted.delete(key);
      this.show(messageId, taskId, known);
    }
  }

  private async send(message_id: number, taskId: number, isDone: boolean): Promise<void> {
    await this.td.query({
      "@type": "markChecklistTasksAsDone",
      chat_id: this.state.chatId,
      message_id,
      ...(isDone ? { marked_as_done_task_ids: [taskId] } : { marked_as_not_done_task_ids: [taskId] }),
    });
  }

  private show(messageId: number, taskId: number, isCompleted: boolean): void {
    const { window } = this.state;
    if (window.change(messageId, (message) => withTask(message, taskId, isCompleted)))
      this.state.notifyListeners();
  }
}

function withTask(message: ChatMessage, id: number, isCompleted: boolean): ChatMessage {
  const { checklist } = message;
  if (!checklist?.tasks.some((task) => task.id === id && task.isCompleted !== isCompleted)) return message;
  const tasks = checklist.tasks.map((task) => (task.id === id ? { ...task, isCompleted } : task));
  return { ...message, checklist: { ...checklist, tasks } };
}
