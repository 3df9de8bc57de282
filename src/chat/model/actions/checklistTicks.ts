import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { orDone } from "../../../tdlib/choices/orDone.ts";
import { PendingChoices } from "../../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** By the task's id. */
type Ticks = Partial<Record<number, boolean>>;

/** What the user ticked in a checklist, or took back, until Telegram knows it. */
export const checklistTicks = perAccount((td: TdAccount, chat_id: number, message_id: number) => {
  const tell = (ticks: Ticks) => {
    const ids = Object.keys(ticks).map(Number);
    const request = td.query({
      "@type": "markChecklistTasksAsDone",
      chat_id,
      message_id,
      marked_as_done_task_ids: ids.filter((id) => ticks[id]),
      marked_as_not_done_task_ids: ids.filter((id) => !ticks[id]),
    });
    const areSo = async () => {
      const message = TDParse.message(await td.query({ "@type": "getMessage", chat_id, message_id }));
      const tasks = message?.checklist?.tasks.filter(({ id }) => id in ticks) ?? [];
      return tasks.length === ids.length && tasks.every(({ id, isCompleted }) => isCompleted === ticks[id]);
    };
    return orDone(request, areSo);
  };
  return new PendingChoices<Record<number, boolean>>(td, `ticked/${chat_id}/${message_id}`, tell);
});

/** The message as the user left its checklist. */
export function withTicks(message: ChatMessage, td: TdAccount, chatId: number): ChatMessage {
  const { id, checklist } = message;
  const ticks: Ticks = checklist ? checklistTicks(td, chatId, id).value : {};
  if (!checklist || Object.keys(ticks).length === 0) return message;
  const tasks = checklist.tasks.map((task) => ({ ...task, isCompleted: ticks[task.id] ?? task.isCompleted }));
  return { ...message, checklist: { ...checklist, tasks } };
}
