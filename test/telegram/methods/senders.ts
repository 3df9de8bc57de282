import { TelegramError } from "../line/TelegramSession.ts";
import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { fullName } from "../world/Person.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import type { Methods } from "./Methods.ts";

/** As whom the account's user writes in groups. */
export const senders: Methods = {
  "channels.getSendAs": (account, { peer }) => ({
    _: "channels.sendAsPeers",
    peers: sendersIn(account, account.chatOf(peer)).map((one) => ({ _: "sendAsPeer", peer: one.peer })),
  }),
  "messages.saveDefaultSendAs": (account, { peer, send_as }) => {
    const sender = account.chatOf(send_as);
    if (sender.refusal) throw new TelegramError(sender.refusal.code, sender.refusal.text);
    account.chatOf(peer).sendAs = sender;
    return true;
  },
};

/** In groups that everybody can read. */
export const mayBeChannel = ({ info, linked }: ServerChat): boolean =>
  Boolean(info.isMegagroup && (info.username || linked));

/** The usual one first: administrators may have no name but the group's. */
function sendersIn(account: TelegramAccount, chat: ServerChat): readonly ServerChat[] {
  const isNameless = chat.info.isMegagroup && chat.own?.rights?.anonymous;
  const channels = account.allChats.filter((one) => one.isBroadcast && one.own?.role === "owner");
  return [...(isNameless ? [chat] : []), account.savedMessages, ...(mayBeChannel(chat) ? channels : [])];
}

export const senderIn = (account: TelegramAccount, chat: ServerChat): ServerChat =>
  chat.sendAs ?? sendersIn(account, chat)[0]!;

/** Whom the others see. */
export function authorIn(
  account: TelegramAccount,
  chat: ServerChat,
  chosen: Read<"InputPeer"> | undefined,
): Partial<ServerMessage> {
  const { me } = account;
  if (chat.isBroadcast) return chat.info.isSigned ? { signature: fullName(account.people.get(me)!) } : {};
  const sender = chosen ? account.chatOf(chosen) : senderIn(account, chat);
  if (sender === account.savedMessages) return {};
  return { from: sender.writerId, writer: me, signature: sender === chat ? chat.own?.rank : undefined };
}
