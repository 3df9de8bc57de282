/*
 * Keeps an open account busy without any input from the user. startLife runs two independent timer
 * chains: one goes through a fixed cycle of status changes, typing, messages, reactions and
 * channel news, the other writes in a forum. Each chain schedules its next turn after the current
 * one has run, so its turns never overlap. The turn number yields the seed that the pick calls use
 * to choose people and chats.
 */
import type { Account } from "../Account.ts";
import { pick } from "../core/random.ts";
import { react } from "../requests/reactions.ts";
import { userIdOf } from "../state/members.ts";
import { showAction, typeAndSay } from "./answers.ts";
import { publishNews, readNews } from "./news.ts";

const pace = 3_500;
const forumPace = 8_000;

/**
 * Flips one contact between online and offline; the user's own entry is left out. Going online
 * sets an expiry 300 seconds ahead, but nothing here waits for it: a later flip ends the status.
 */
function changeStatus(account: Account, seed: number): void {
  const { users } = account.world;
  const contacts = [...users.all].filter((user) => user.is_contact && user.id !== users.me);
  const user = pick(contacts, seed, 1);
  const isOnline = user.status["@type"] === "userStatusOnline";
  users.change(user.id, {
    status: isOnline
      ? { "@type": "userStatusOffline", was_online: account.now() }
      : { "@type": "userStatusOnline", expires: account.now() + 300 },
  });
}

/**
 * Without finishes, the person types for three seconds and then stops, and the message prepared by
 * goesOn is not sent.
 */
function somebodyWrites(account: Account, seed: number, finishes: boolean): void {
  const talkative = account.world.chats.sorted("main").filter((chat) => chat.goesOn);
  if (talkative.length === 0) return;
  // The choice is limited to the first twelve talkative chats of the sorted main list, so activity
  // stays near its top.
  const chat = pick(talkative.slice(0, 12), seed, 2);
  const next = chat.goesOn?.();
  if (!next) return;
  const user = userIdOf(next.sender_id);
  if (user && finishes) typeAndSay(account, chat, user, { content: next.content, topic_id: next.topic_id });
  else if (user) {
    showAction(account, chat, user, "chatActionTyping", next.topic_id);
    account.later(3_000, () => showAction(account, chat, user, "chatActionCancel", next.topic_id));
  }
}

function somebodyReacts(account: Account, seed: number): void {
  const groups = account.world.chats
    .sorted("main")
    .filter((chat) => chat.id < 0 && chat.members.list.length > 2);
  const chat = pick(groups.slice(0, 6), seed, 3);
  const message = chat?.messages.newest;
  // Chats aren't users, so a member that userIdOf can't turn into a user id is dropped below, as
  // is the user's own account.
  const member = chat && userIdOf(pick(chat.members.list, seed, 4).member_id);
  if (message && member && member !== account.world.users.me) {
    react(account, chat, message.id, pick(["❤", "👍", "😁", "🔥"], seed, 5), member, true);
  }
}

/** A forum is busy all day, in one topic after the other. */
function somebodyWritesInForum(account: Account): void {
  const forum = account.world.chats.sorted("main").find((chat) => chat.topics.size > 0 && chat.goesOn);
  const next = forum?.goesOn?.();
  const user = next && userIdOf(next.sender_id);
  if (forum && user) typeAndSay(account, forum, user, { content: next.content, topic_id: next.topic_id });
}

/** People come and go, write and react, as long as the account is open. */
export function startLife(account: Account): void {
  let turn = 0;
  const live = () => {
    turn += 1;
    // The multiplier spreads the seeds of neighbouring turns: turn 1 gives 7919, turn 2 gives
    // 15838.
    const seed = turn * 7_919;
    // In eight turns, 3 brings a message, 1 and 6 typing alone, 5 a reaction, and 0, 2, 4 and 7 a
    // status change.
    const what = turn % 8;
    if (what === 3) somebodyWrites(account, seed, true);
    else if (what === 1 || what === 6) somebodyWrites(account, seed, false);
    else if (what === 5) somebodyReacts(account, seed);
    else changeStatus(account, seed);
    // News appears every sixteenth turn, about 56 seconds apart at this pace; the other fifteen
    // turns add readers to existing posts.
    if (turn % 16 === 0) publishNews(account, seed);
    else readNews(account, seed);
    account.later(pace, live);
  };
  account.later(pace, live);
  const inForum = () => {
    somebodyWritesInForum(account);
    account.later(forumPace, inForum);
  };
  account.later(forumPace, inForum);
}
