import { deleteFrom } from "../../../simulator/requests/messageActions.ts";
import { leaveGroup } from "../../../simulator/state/leaveGroup.ts";
import { bannedStatus, ordinaryMember, setStatus } from "../../../simulator/state/members.ts";
import { topicIdOf } from "../../../simulator/state/topics.ts";
import type { Walk } from "../Walk.ts";
import { textIn } from "../Words.ts";
import { type Deed, nothing } from "./Deed.ts";
import { passingTopic, strangersGroup } from "./places.ts";

/** An owner puts the user out of their group, and takes them in again. What they wrote and nobody has waits for that. */
function putOut(walk: Walk): void {
  const place = walk.places.find(({ title }) => title === strangersGroup);
  if (!place) return;
  const world = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  world.account.hear(() => {
    const isMember = world.chats.isWritable(chat);
    walk.note(`${isMember ? "put out of" : "taken into"} ${place.title}`);
    walk.answers.forget(place);
    walk.forgetNumbers(place);
    if (isMember) leaveGroup(world, chat, bannedStatus);
    else takeIn(walk);
  });
}

export function takeIn(walk: Walk): void {
  for (const place of walk.places.filter(({ title }) => title === strangersGroup)) {
    const world = walk.machine.worldOf(place.user);
    const chat = walk.chatAt(place);
    if (world.chats.isWritable(chat)) continue;
    walk.answers.forget(place);
    setStatus(world, chat, world.users.me, ordinaryMember);
    world.chats.move(chat, "main");
  }
}

/** Somebody deletes a topic, with all that was written there. */
function deleteTopic(walk: Walk): void {
  const place = walk.places.find(({ topic }) => topic === passingTopic);
  if (!place || walk.random() < 0.5) return;
  const world = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  walk.note(`somebody deletes topic ${passingTopic}`);
  world.account.hear(() => {
    chat.topics.delete(passingTopic);
    walk.answers.forget(place);
    walk.forgetNumbers(place);
    // A draft that only Telegram had goes with it.
    for (const word of walk.words) if (word.place === place && word.isFromPhone) word.mayBeGone = true;
    const all = [...chat.messages.written].filter(
      (message) => topicIdOf(message) === passingTopic && !message.sending_state,
    );
    for (const word of walk.words.in(all.map(textIn).join())) word.mayBeGone = true;
    deleteFrom(
      world.account,
      chat,
      all.map(({ id }) => id),
    );
  });
}

/** The user clears a chat: what waits in its field isn't part of that. */
function clear(walk: Walk): void {
  const { place, machine } = walk;
  const chat = walk.chatAt(place);
  if (chat.id < 0 || machine.isOffline || walk.model!.editing) return;
  walk.note(`clears ${place.title}`);
  for (const word of walk.words)
    if (word.place === place && (word.sent || word.edited)) word.mayBeGone = true;
  walk.forgetNumbers(place);
  walk.answers.forget(place);
  walk.accountAt(place).chats.partings.clearHistory(chat.id).catch(nothing);
}

export const belonging: readonly Deed[] = [
  { name: "putOut", often: 4, act: putOut },
  { name: "deleteTopic", often: 2, act: deleteTopic },
  { name: "clear", often: 1, act: clear },
];
