import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { withVotes } from "../content/polls.ts";
import { ok, refuse, server } from "../core/requests.ts";
import { plainText } from "../text/plainText.ts";
import { fromUser } from "../world/message.ts";
import { messageIn } from "./history.ts";
import { changeContent } from "./messageActions.ts";

function pollIn(account: Account, chat_id: number, message_id: number) {
  const chat = account.world.chats.get(chat_id);
  const message = messageIn(chat, message_id);
  const { content } = message;
  if (content["@type"] !== "messagePoll") return refuse(400, "Message is not a poll");
  const change = (poll: td.poll) => changeContent(account, chat, message, { ...content, poll });
  return { chat, poll: content.poll, change };
}

function checklistIn(account: Account, chat_id: number, message_id: number) {
  const chat = account.world.chats.get(chat_id);
  const message = messageIn(chat, message_id);
  const { content } = message;
  if (content["@type"] !== "messageChecklist") return refuse(400, "Message is not a checklist");
  const change = (tasks: td.checklistTask[]) =>
    changeContent(account, chat, message, { ...content, list: { ...content.list, tasks } });
  return { list: content.list, change };
}

export const pollRequests = server({
  setPollAnswer(account, { chat_id, message_id, option_ids }) {
    const { poll, change } = pollIn(account, chat_id, message_id);
    if (poll.is_closed) refuse(400, "Can't answer closed poll");
    if (option_ids.length > 1 && !poll.allows_multiple_answers)
      refuse(400, "Can't choose more than 1 option in the poll");
    if (option_ids.some((id) => !poll.options[id])) refuse(400, "Invalid option ID specified");
    const had = poll.options.some(({ is_chosen }) => is_chosen);
    if (had && !poll.allows_revoting) refuse(400, "Can't revote in the poll");
    const votes = poll.options.map(
      ({ voter_count, is_chosen }, index) =>
        voter_count - Number(is_chosen) + Number(option_ids.includes(index)),
    );
    const answered = withVotes(poll, votes, option_ids);
    change(
      poll.type["@type"] === "pollTypeQuiz" && option_ids.length > 0
        ? {
            ...answered,
            type: {
              ...poll.type,
              correct_option_ids: poll.type.correct_option_ids.length ? poll.type.correct_option_ids : [1],
              explanation: plainText("It says so at every stop."),
            },
          }
        : answered,
    );
    return ok;
  },

  markChecklistTasksAsDone(
    account,
    { chat_id, message_id, marked_as_done_task_ids, marked_as_not_done_task_ids },
  ) {
    const { list, change } = checklistIn(account, chat_id, message_id);
    if (!list.can_mark_tasks_as_done) refuse(400, "Can't mark tasks as done in the message");
    change(
      list.tasks.map((task) => {
        if (marked_as_done_task_ids.includes(task.id)) {
          return { ...task, completed_by: fromUser(account.world.users.me), completion_date: account.now() };
        }
        if (!marked_as_not_done_task_ids.includes(task.id)) return task;
        const { completed_by: _, ...open } = task;
        return { ...open, completion_date: 0 };
      }),
    );
    return ok;
  },
});
