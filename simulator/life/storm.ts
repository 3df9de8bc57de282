/*
 * Produces a flood of updates to load the program that listens to an account. storm collects the
 * people, chats and photos once into a stage, then calls one maker per turn, going round the list
 * of kinds. Most makers change the simulated world and leave the resulting update to it; those for
 * files and chat actions emit directly. The updates go out either as one catch-up or paced by the
 * clock.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { pick } from "../core/random.ts";
import { react } from "../requests/reactions.ts";
import type { StormOptions } from "../SimulatorOptions.ts";
import { arrive } from "../state/arrive.ts";
import type { Chat } from "../state/Chat.ts";
import { plainText } from "../text/plainText.ts";
import { message } from "../world/message.ts";
import { showAction } from "./answers.ts";

/**
 * Every name here needs an entry in makers, since the record is typed by this union.
 */
export type StormKind =
  | "updateChatAction"
  | "updateChatLastMessage"
  | "updateFile"
  | "updateMessageInteractionInfo"
  | "updateNewMessage"
  | "updateSupergroup"
  | "updateUser"
  | "updateUserStatus";

/**
 * What the makers choose from. The lists are taken once at the start, so chats and people that
 * appear during the storm aren't picked.
 */
interface Stage {
  readonly account: Account;
  readonly chats: readonly Chat[];
  readonly users: readonly td.user[];
  readonly photos: readonly td.file[];
}

const numbered = (turn: number): td.messageText => ({
  "@type": "messageText",
  text: plainText(`Number ${turn}`),
});

/** Each makes one update of its kind, about another chat or person each time. */
const makers: Readonly<Record<StormKind, (stage: Stage, turn: number) => void>> = {
  updateUser({ account, users }, turn) {
    const { id, accent_color_id } = pick(users, 1, turn);
    // The person is announced before the change, so that the update about the change comes second.
    account.world.announce("user", id);
    // Adding one modulo 7 keeps the id between 0 and 6 and makes it differ from the old one: 6
    // becomes 0.
    account.world.users.change(id, { accent_color_id: (accent_color_id + 1) % 7 });
  },
  updateUserStatus({ account, users }, turn) {
    const { id } = pick(users, 2, turn);
    account.world.announce("user", id);
    // Adding the turn to the expiry makes repeated updates for the same person differ even within
    // one second.
    account.world.users.change(id, {
      status: { "@type": "userStatusOnline", expires: account.now() + turn },
    });
  },
  updateChatLastMessage({ account, chats }, turn) {
    const chat = pick(chats, 3, turn);
    const newest = chat.messages.newest;
    if (!newest) return;
    // The message is put straight into the chat instead of going through arrive, and
    // lastMessageChanged is then told about it. It copies sender and direction from the newest
    // message, so an empty chat is skipped.
    chat.messages.put(
      message({
        id: chat.nextServerMessageId(),
        chat_id: chat.id,
        sender_id: newest.sender_id,
        date: account.now(),
        is_outgoing: newest.is_outgoing,
        is_channel_post: newest.is_channel_post,
        content: numbered(turn),
      }),
    );
    account.world.chats.lastMessageChanged(chat);
  },
  updateNewMessage({ account, chats }, turn) {
    const chat = pick(chats, 4, turn);
    const newest = chat.messages.newest;
    if (newest) arrive(account.world, chat, { sender_id: newest.sender_id, content: numbered(turn) });
  },
  updateFile({ account, photos }, turn) {
    // The file is sent as it is; nothing about it changes in the world.
    account.emit({ "@type": "updateFile", file: pick(photos, 5, turn) });
  },
  updateMessageInteractionInfo({ account, chats, users }, turn) {
    const chat = pick(chats, 6, turn);
    const newest = chat.messages.newest;
    if (newest)
      react(account, chat, newest.id, pick(["❤", "👍", "🔥"], 7, turn), pick(users, 8, turn).id, true);
  },
  updateChatAction({ account, chats, users }, turn) {
    showAction(account, pick(chats, 9, turn), pick(users, 10, turn).id, "chatActionTyping");
  },
  updateSupergroup({ account }, turn) {
    const group = pick([...account.world.chats.supergroups.values()], 11, turn);
    account.world.announce("supergroup", group.id);
    account.world.chats.changeSupergroup(group.id, { member_count: group.member_count + 1 });
  },
};

/** What a large account hears when it starts: mostly people and last messages. */
const startOfLargeAccount: readonly StormKind[] = [
  "updateUser",
  "updateUser",
  "updateChatLastMessage",
  "updateUserStatus",
  "updateFile",
  "updateSupergroup",
  "updateMessageInteractionInfo",
  "updateNewMessage",
];

/**
 * Waits of up to 20 ms are skipped, so fast storms go out in small bursts instead of setting a
 * timer per update.
 */
const step = 20;

/**
 * Sends the updates, all at once as after a break, or so many a second; resolves when the last one is on its way.
 */
export async function storm(account: Account, options: StormOptions): Promise<void> {
  const { world } = account;
  const kinds = options.kinds ?? startOfLargeAccount;
  const users = [...world.users.all].filter(({ id }) => id !== world.users.me);
  const chats = (options.chatIds ?? []).map((id) => world.chats.get(id));
  const stage: Stage = {
    account,
    users,
    chats: chats.length > 0 ? chats : world.chats.sorted("main"),
    photos: users.flatMap((user) => user.profile_photo?.small ?? []),
  };
  // The kinds repeat in order: with the default eight, turn 8 makes an updateUser again, and a
  // kind listed twice comes twice as often.
  const make = (turn: number) => makers[kinds[turn % kinds.length] as StormKind](stage, turn);
  const { updates, perSecond, portions } = options;
  if (!perSecond) {
    await account.server.whenOnline;
    // Each update is wrapped in a function, so nothing is made until catchUp runs it.
    const missed = Array.from({ length: updates }, (_, turn) => () => make(turn));
    await account.catchUp(missed, portions);
    return;
  }
  const started = Date.now();
  for (let turn = 0; turn < updates; turn++) {
    // The due time counts from the start and not from the previous update, so delays don't add up.
    // At 100 a second, turns 0 to 2 go at once and turn 3 waits about 30 ms; a storm that has
    // fallen behind gets a negative value and doesn't wait.
    const early = started + (turn * 1000) / perSecond - Date.now();
    if (early > step) await account.host.scheduler.wait(early);
    make(turn);
  }
}
