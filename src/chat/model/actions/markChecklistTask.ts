import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Ticks a task at once; when Telegram refuses, it is as before. */
export async function markChecklistTask(
  state: ConversationState,
  td: TdAccount,
  messageId: number,
  taskId: number,
  isDone: boolean,
): Promise<void> {
  const show = (isCompleted: boolean) => {
    if (state.window.change(messageId, (message) => withTask(message, taskId, isCompleted)))
      state.notifyListeners();
  };
  show(isDone);
  try {
    await td.query({
      "@type": "markChecklistTasksAsDone",
      chat_id: state.chatId,
      message_id: messageId,
      ...(isDone ? { marked_as_done_task_ids: [taskId] } : { marked_as_not_done_task_ids: [taskId] }),
    });
  } catch (error) {
    show(!isDone);
    throw error;
  }
}

function withTask(message: ChatMessage, id: number, isCompleted: boolean): ChatMessage {
  const { checklist } = message;
  if (!checklist) return message;
  const tasks = checklist.tasks.map((task) => (task.id === id ? { ...task, isCompleted } : task));
  return { ...message, checklist: { ...checklist, tasks } };
}
