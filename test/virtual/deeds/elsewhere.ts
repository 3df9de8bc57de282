import type * as td from "../../../protocol/generated/td.ts";
import { make } from "../../../simulator/core/make.ts";
import { upgradeGroup } from "../../../simulator/requests/groups.ts";
import { editMessage } from "../../../simulator/requests/messageActions.ts";
import { arrive, sayOwn } from "../../../simulator/state/arrive.ts";
import type { Chat } from "../../../simulator/state/Chat.ts";
import { changeTopic } from "../../../simulator/state/topics.ts";
import { plainText } from "../../../simulator/text/plainText.ts";
import { fromUser } from "../../../simulator/world/message.ts";
import { ownMessages } from "../ownMessages.ts";
import type { Walk } from "../Walk.ts";
import { nameOf, textIn, type Word, wordsIn } from "../Words.ts";
import type { Deed } from "./Deed.ts";
import { largeGroup, smallGroup } from "./places.ts";

/** So long a run may go on with what the last one left. */
const beginningMs = 5000;

const contentOf = (text: string) => ({ "@type": "messageText", text: plainText(text) }) as const;

/** Somebody else writes, or the user on their phone. */
function say(walk: Walk): void {
  const place = walk.pick(walk.places);
  const world = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  const isPhone = walk.random() < 0.4;
  walk.note(`${isPhone ? "the phone" : "somebody"} writes in ${nameOf(place)}`);
  const [topic] = chat.topics.keys();
  const topic_id = topic ? ({ "@type": "messageTopicForum", forum_topic_id: topic } as const) : undefined;
  const sender_id = fromUser(chat.id > 0 ? chat.id : world.users.me + 1);
  world.account.hear(() => {
    if (isPhone) sayOwn(world, chat, contentOf("From the phone"));
    else
      arrive(world, chat, { sender_id: senderIn(chat) ?? sender_id, content: contentOf("Hello"), topic_id });
  });
}

function senderIn(chat: Chat) {
  for (const { is_outgoing, sender_id } of chat.messages.backwards(Number.MAX_SAFE_INTEGER))
    if (!is_outgoing) return sender_id;
  return undefined;
}

/** The user edits one of their last messages on the phone: nothing older may be put over that. */
function editThere(walk: Walk): void {
  const { machine, time, words } = walk;
  const place = walk.pick(walk.places);
  const world = machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  const isKnown = (text: string) => wordsIn(text).length > 0;
  const own = ownMessages(chat).filter(
    ({ sending_state, forward_info, content }) =>
      !sending_state && !forward_info && content["@type"] === "messageText" && isKnown(content.text.text),
  );
  if (own.length === 0) return;
  const { id } = walk.pick(own.slice(0, 3));
  const word = words.add(place, time.now, { edited: id, sent: 0, isLate: true });
  walk.note(`the phone adds ${word.text} to ${id}`);
  world.account.hear(() => {
    const message = chat.messages.get(id);
    if (!message) {
      word.mayBeGone = true;
      return;
    }
    const before = textIn(message);
    editMessage(world.account, chat.id, id, () => contentOf(`${before} ${word.text}`));
    // The user may just have deleted it, and what is under way in this moment may still come after it. A run that begins
    // sends again what the last one heard no answer to.
    const isRepeating = time.now - walk.begunAt < beginningMs;
    const isRival = (other: Word) =>
      other.edited === id && other !== word && (isRepeating || !before.includes(other.text));
    word.mayBeGone = words.in(before).some((other) => other.mayBeGone) || [...words].some(isRival);
  });
}

/** The user goes on with a half-written text on the phone, as far as Telegram has it. */
function typeThere(walk: Walk): void {
  // Telegram hides the draft of a small group that becomes another one.
  const places = walk.places.filter(({ title }) => title !== smallGroup);
  if (places.length === 0) return;
  const place = walk.pick(places);
  const { topic } = place;
  const world = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  const word = walk.words.add(place, walk.time.now, { isFromPhone: true });
  const { text } = word;
  walk.note(`the phone types ${text} in ${nameOf(place)}`);
  world.account.hear(() => {
    if (!world.chats.isWritable(chat)) {
      word.mayBeGone = true;
      return;
    }
    // What was typed here without a line comes to Telegram in the same moment. Only one of several can be joined with it.
    word.mayBeGone = walk.words.isTouchedNow(place, walk.time.now);
    walk.words.touch(place, walk.time.now, true);
    const before = topic ? chat.topics.get(topic)?.draft_message : world.untoldDrafts.seenElsewhere(chat);
    const written = before?.content["@type"] === "draftMessageContentText" ? before.content.text.text : "";
    for (const other of walk.words.in(written)) other.isRepeated ||= other.sent !== undefined;
    const content = {
      "@type": "draftMessageContentText",
      text: plainText(`${written} ${text}`.trim()),
    } as const;
    const draft_message = make<td.draftMessage>({ "@type": "draftMessage", date: world.now(), content });
    if (topic && !chat.topics.has(topic)) word.mayBeGone = true;
    else if (topic) changeTopic(world, chat, topic, { draft_message });
    else world.untoldDrafts.changeElsewhere(chat, draft_message);
  });
}

/** More is written while the user is away than the library is told one by one. */
function writeMuch(walk: Walk): void {
  const place = walk.places.find(({ title }) => title === largeGroup);
  if (!place) return;
  const world = walk.machine.worldOf(place.user);
  const chat = walk.chatAt(place);
  walk.machine.setOffline(true);
  walk.note(`the line is cut, and much is written in ${nameOf(place)}`);
  const sender_id = senderIn(chat)!;
  for (let count = 0; count < 120; count++)
    world.account.hear(() => arrive(world, chat, { sender_id, content: contentOf("Hello") }));
}

/** Another owner makes a large group of a small one. It is another chat from then on. */
function upgrade(walk: Walk): void {
  const { library, world } = walk.machine;
  walk.note(`${smallGroup} becomes another group`);
  library.hear(() => {
    const chat = walk.chatAt({ title: smallGroup });
    if (chat.record.type["@type"] === "chatTypeBasicGroup") upgradeGroup(world, chat);
  });
}

export const elsewhere: readonly Deed[] = [
  { name: "others", often: 8, act: say },
  { name: "phone", often: 3, act: editThere },
  { name: "drafts", often: 4, act: typeThere },
  { name: "crowd", often: 2, act: writeMuch },
  { name: "upgrade", often: 2, act: upgrade },
];
