import { topicIdOf } from "../../../simulator/state/topics.ts";
import { fromChat, fromUser } from "../../../simulator/world/message.ts";
import { callOff } from "../../../src/chat/scheduled/callOff.ts";
import { senderId } from "../../../src/records/senderId.ts";
import type { Walk } from "../Walk.ts";
import { type Place, textIn, wordsIn } from "../Words.ts";
import { attach } from "./attaching.ts";
import { type Deed, nothing } from "./Deed.ts";
import { largeGroup, ownChannel, strangersGroup } from "./places.ts";
import { send } from "./writing.ts";

/** From now on the user speaks here as somebody else, where they have a choice. */
function chooseSender(walk: Walk): void {
  const { identities } = walk.model!;
  if (!identities.canChoose) return;
  const option = walk.pick(identities.all);
  walk.note(`speaks as ${option.title}`);
  identities.select(option).catch(nothing);
}

/** They choose somebody between two things that they say. */
async function changeWhileSpeaking(walk: Walk): Promise<void> {
  const place = walk.places.find(({ title }) => title === largeGroup);
  if (!place) return;
  if (walk.place !== place) {
    walk.open(place);
    await walk.time.pass(1000);
  }
  for (
    let left = walk.pick([2, 3, 4]);
    left > 0 && !walk.machine.run.isDead && !walk.model!.hurdle();
    left--
  ) {
    chooseSender(walk);
    await walk.time.pass(walk.pick([0, 0, 1, 100, 1000]));
    if (walk.model!.hurdle()) return;
    if (walk.random() < 0.3) await attach(walk);
    else send(walk);
  }
}

/** Or they do so on their phone. */
function chooseThere(walk: Walk): void {
  const place = walk.places.find(({ title }) => title === largeGroup);
  if (!place) return;
  const { account, chats, users } = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  const channel = walk.chatAt({ title: ownChannel, user: place.user });
  const message_sender_id = walk.pick([fromUser(users.me), fromChat(channel.id)]);
  walk.note(`the phone speaks as ${senderId(message_sender_id)} in ${place.title}`);
  account.hear(() => {
    const update = { "@type": "updateChatMessageSender", chat_id: chat.id, message_sender_id } as const;
    chats.change(chat, { message_sender_id }, update);
  });
}

/** An owner has members pay for each message, or not any more. */
function changePrice(walk: Walk): void {
  const price = walk.pick([0, 5, 10]);
  for (const place of pricedPlaces(walk)) setPrice(walk, place, price);
}

const pricedPlaces = (walk: Walk) =>
  walk.places.filter(({ title }) => title === strangersGroup || title === largeGroup);

function setPrice(walk: Walk, place: Place, paid_message_star_count: number): void {
  const { account, chats } = walk.machine.worldOf(place.user);
  const group = chats.groupOf(walk.chatAt(place))!;
  walk.note(`a message in ${place.title} costs ${paid_message_star_count}`);
  account.hear(() => chats.changeSupergroup(group.id, { paid_message_star_count }));
}

/** What was to be sent later can't be while it costs something. */
export function makeFree(walk: Walk): void {
  for (const place of pricedPlaces(walk)) setPrice(walk, place, 0);
}

/** What was to be sent later isn't any more. */
function cancel(walk: Walk): void {
  const { place, time, words } = walk;
  const chat = walk.chatAt(place);
  const waiting = [...chat.scheduled.values()].filter(
    (message) =>
      wordsIn(textIn(message)).length > 0 &&
      (place.topic === undefined || topicIdOf(message) === place.topic),
  );
  if (waiting.length === 0) return;
  const message = walk.pick(waiting);
  const text = textIn(message);
  walk.note(`calls off "${text}"`);
  for (const word of words.sentWith(text)) word.mayBeGone = true;
  for (const word of words.in(text)) word.takenBackAt = time.now;
  callOff(walk.accountAt(place), chat.id, message.id).catch(() => {
    // The user is told that it still waits.
    for (const word of words.in(text)) word.takenBackAt = undefined;
  });
  if (walk.random() < 0.3) walk.machine.run.endAfter(Math.floor(walk.random() * 10));
}

export const speaking: readonly Deed[] = [
  { name: "sender", often: 3, act: chooseSender },
  { name: "sender", often: 4, act: changeWhileSpeaking },
  { name: "sender", often: 2, act: chooseThere },
  { name: "price", often: 3, act: changePrice },
  { name: "callOff", often: 4, act: cancel },
];
