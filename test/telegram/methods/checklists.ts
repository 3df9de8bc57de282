import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlPeer.ts";
import type { Methods } from "./Methods.ts";

/** Lists of tasks that people tick off. */
export const checklists: Methods = {
  "messages.toggleTodoCompleted": (account, { peer, msg_id, completed, incompleted }) => {
    const { chat, message, media } = find(account, peer, msg_id);
    const left = (media.completions ?? []).filter(({ id }) => ![...completed, ...incompleted].includes(id));
    const completion = { _: "todoCompletion", completed_by: peerOf(account.me), date: now() } as const;
    message.media = { ...media, completions: [...left, ...completed.map((id) => ({ ...completion, id }))] };
    return changed(account, chat, message, { _: "messageActionTodoCompletions", completed, incompleted });
  },
  "messages.appendTodoList": (account, { peer, msg_id, list }) => {
    const { chat, message, media } = find(account, peer, msg_id);
    message.media = { ...media, todo: { ...media.todo, list: [...(media.todo.list ?? []), ...list] } };
    return changed(account, chat, message, { _: "messageActionTodoAppendTasks", list });
  },
};

function find(account: TelegramAccount, peer: Read<"InputPeer">, id: number) {
  const chat = account.chatOf(peer);
  const message = account.messageOf(chat, id);
  const { media } = message;
  if (media?._ !== "messageMediaToDo") throw new TelegramError(400, "MESSAGE_ID_INVALID");
  return { chat, message, media };
}

/** Everybody in the chat is told of it by a message. */
function changed(
  account: TelegramAccount,
  chat: ServerChat,
  message: ServerMessage,
  action: Written<"MessageAction">,
): Written<"Updates"> {
  const note = account.addMessage(chat, account.me, "", { action, replyTo: message.id });
  return account.updates(account.recordEdit(chat, message), account.recordNew(chat, note));
}
