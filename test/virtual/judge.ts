import type * as td from "../../protocol/generated/td.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import { topicIdOf } from "../../simulator/state/topics.ts";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { UnfinishedEdits } from "../../src/chat/model/writing/UnfinishedEdits.ts";
import { unfinishedForm } from "../../src/chat/model/writing/UnfinishedForm.ts";
import { Writing } from "../../src/chat/model/writing/Writing.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { senderId } from "../../src/records/senderId.ts";
import { judgeLeftovers, signIn } from "./deeds/accounts.ts";
import { takeIn } from "./deeds/belonging.ts";
import { retry } from "./deeds/changing.ts";
import { judgeChoices } from "./deeds/choosing.ts";
import { commentOf } from "./deeds/forms.ts";
import { commented, forum, ownChannel, titles } from "./deeds/places.ts";
import { makeFree } from "./deeds/speaking.ts";
import { judgeSwitches } from "./deeds/switching.ts";
import { ownMessages, walkStart } from "./ownMessages.ts";
import type { Walk } from "./Walk.ts";
import { nameOf, type Place, textIn, wordsIn } from "./Words.ts";

/** So long everything may take once Telegram is willing and quick. */
const patienceMs = 60_000;
/** Until a chat shows what it was asked for, also when everything takes its time between the library and the page. */
const pageMs = 5000;
const mostPages = 40;
const mostRetries = 60;

type Homes = Map<string, string[]>;
type Add = (text: string, where: Place) => void;

/** Once the storm is over, each word must be where it belongs, once and in its order. */
export async function judge(walk: Walk): Promise<void> {
  const { machine, time } = walk;
  await calmDown(walk);
  if (walk.random() < 0.5) await walk.end("reload");
  await time.pass(patienceMs);
  const users = machine.users === 1 ? [undefined] : [undefined, 1];
  const chats = users.flatMap((user) => titles.map((title) => ({ title, user })));
  // What was written in a deleted topic goes on in the forum.
  const forums = walk.allPlaces
    .filter((place) => walk.isGone(place))
    .map(({ user }) => ({ title: forum, user }));
  const fields: readonly Place[] = [...walk.places, ...forums];
  const isOther = ({ title, user }: Place) =>
    !fields.some((place) => place.title === title && place.user === user);
  for (const place of [...fields, ...chats.filter(isOther)]) await sendFailed(walk, place);
  walk.close();
  await time.pass(patienceMs);
  const homes: Homes = new Map();
  const add: Add = (text, where) => {
    for (const word of wordsIn(text)) homes.set(word, [...(homes.get(word) ?? []), nameOf(where)]);
  };
  for (const place of chats)
    for (const chat of machine.chats(place.title, place.user)) {
      readMessages(walk, place, chat, add);
      readOutbox(walk, place, chat, add);
    }
  for (const place of fields) await readField(walk, place, add);
  for (const user of users) {
    add(commentOf(walk, user).text, { title: commented, user });
    add(walk.accountAt({ title: ownChannel, user }).newPost.text, { title: ownChannel, user });
    judgeChoices(walk, user);
    judgeSwitches(walk, user);
  }
  compare(walk, homes);
  for (const place of chats) compareNumbers(walk, place);
  judgeLeftovers(walk);
}

async function calmDown(walk: Walk): Promise<void> {
  const { machine, time } = walk;
  machine.run.endAfter(Number.POSITIVE_INFINITY);
  if (machine.run.isDead) await walk.end("machine");
  walk.close();
  for (const name of Object.keys(machine.answers)) delete machine.answers[name];
  if (machine.isOffline) machine.setOffline(false);
  time.lead = 0;
  await time.pass(patienceMs);
  await signIn(walk);
  takeIn(walk);
  makeFree(walk);
  await time.pass(patienceMs);
}

/** Whatever Telegram refused can be sent now. */
async function sendFailed(walk: Walk, place: Place): Promise<void> {
  walk.open(place);
  await walk.time.pass(pageMs);
  const model = walk.model!;
  walk.answers.judge(walk);
  // What failed stands where it was written.
  const isLoading = () => !model.isInitialLoadDone || model.olderEnd.state === "loading";
  const reachesStart = () =>
    !isLoading() && (!model.canLoadOlder || (model.messages[0]?.date ?? 0) < walkStart);
  for (let pages = 0; pages < mostPages && !reachesStart(); pages++) {
    void model.loadOlder();
    await walk.time.pass(pageMs);
  }
  const hasFailed = () => model.messages.some(ChatMessage.canRetry);
  for (let tries = 0; hasFailed() && tries < mostRetries; tries++) {
    void retry(walk);
    await walk.time.pass(pageMs);
  }
  if (reachesStart()) judgeScreen(walk);
  if (hasFailed()) walk.fault(`Can't be sent again in ${nameOf(place)}`);
}

/** Whoever reads back finds all that Telegram has. */
function judgeScreen(walk: Walk): void {
  const { place } = walk;
  const model = walk.model!;
  const isHere = (message: td.message) => place.topic === undefined || topicIdOf(message) === place.topic;
  const missing = ownMessages(walk.chatAt(place)).find(
    (message) => isHere(message) && !model.message(message.id),
  );
  if (missing) walk.fault(`Not shown in ${nameOf(place)}: ${missing.id} "${textIn(missing)}"`);
}

/** What Telegram has. */
function readMessages(walk: Walk, { title, user }: Place, chat: Chat, add: Add): void {
  const isForum = chat.topics.size > 0;
  const placeOf = (message: td.message) => ({ title, user, topic: isForum ? topicIdOf(message) : undefined });
  let last = { sent: 0, text: "" };
  for (const message of ownMessages(chat).toReversed()) {
    if (message.forward_info) continue;
    const text = textIn(message);
    const place = placeOf(message);
    // The outbox has it.
    if (message.sending_state && walk.isGone(place)) continue;
    if (message.sending_state) walk.fault(`Never arrived in ${title}: "${text}"`);
    add(text, place);
    const words = walk.words.in(text);
    // New words for a message that can't be edited any more are one of their own, together with the old ones.
    const isSecond = words.some(({ edited }) => edited !== undefined && edited !== message.id);
    for (const word of words) {
      word.isRepeated ||= isSecond;
      // What the phone wrote on from in that moment went out twice, and one of them was taken back.
      if (word.takenBackAt && !walk.words.isContested(word))
        walk.fault(`${word.text} was taken back, and is in ${title}`);
    }
    for (const { edited, isRepeated, speaker, price } of words) {
      // What went out twice did so under the name and for the price of each time.
      if (edited || isRepeated) continue;
      const present = senderId(message.sender_id);
      if (speaker !== undefined && speaker !== present)
        walk.fault(`"${text}" was to go out as ${speaker}, not ${present}`);
      if (price !== undefined && message.paid_message_star_count > price)
        walk.fault(`"${text}" was to cost ${price}, not ${message.paid_message_star_count}`);
    }
    for (const { edited, isLate, sent = 0, answers } of words) {
      if (edited || isLate) continue;
      if (answers && !answersIt(chat, message, answers)) walk.fault(`"${text}" answers another message`);
      if (sent < last.sent) walk.fault(`Out of order in ${title}: "${text}" behind "${last.text}"`);
      last = { sent, text };
    }
  }
  for (const message of chat.scheduled.values()) add(textIn(message), placeOf(message));
}

/** By now nothing is on its way. */
function readOutbox(walk: Walk, { title, user }: Place, { id }: Chat, add: Add): void {
  for (const entry of outboxMemory.get(walk.accountAt({ title, user }).td, id)?.entries ?? []) {
    const { state, forwarded, topicId: topic } = entry;
    const text = JSON.stringify(entry);
    // What was refused in a topic that is gone waits there.
    if (walk.isGone({ title, user, topic })) add(text, { title, user });
    // Nothing can send forwards again that Telegram refused.
    else if (!(state === "failed" && forwarded)) walk.fault(`Still on its way in ${title}: ${text}`);
  }
}

/** Unless the answered message is gone. */
function answersIt(chat: Chat, { reply_to }: td.message, id: number): boolean {
  if (!chat.messages.get(id)) return true;
  return reply_to?.["@type"] === "messageReplyToMessage" && reply_to.message_id === id;
}

/** What waits to be finished. */
async function readField(walk: Walk, place: Place, add: Add): Promise<void> {
  const account = walk.accountAt(place);
  const chatId = walk.chatAt(place).id;
  const writing = Writing.of(account, chatId, place.topic);
  void writing.load();
  await walk.time.pass(pageMs);
  add(writing.message.text, place);
  const sheets = unfinishedForm(account.td, "media", { chatId, topicId: place.topic }).content ?? [];
  for (const { caption } of sheets) add(caption, place);
}

function compare(walk: Walk, homes: Homes): void {
  const edits = walk.places.flatMap((place) => {
    const unfinished = new UnfinishedEdits(walk.accountAt(place).td, walk.chatAt(place).id);
    return unfinished.messageIds.map((id) => unfinished.textFor(id)!.text);
  });
  for (const word of walk.words) {
    const { text, place, edited } = word;
    const isContested = walk.words.isContested(word);
    const mayBeGone = word.mayBeGone || (word.isFromPhone && isContested);
    const found = homes.get(text) ?? [];
    const isUnfinished = edited !== undefined && edits.some((one) => one.includes(text));
    if (found.length === 0 && !mayBeGone && !isUnfinished)
      walk.fault(`${edited ? "Edit lost" : "Lost"}: ${text}`);
    if (found.length > 1 && !isContested && !word.isRepeated)
      walk.fault(`Doubled: ${text} in ${found.join(" and ")}`);
    for (const home of found)
      if (home !== nameOf(place) && !edited && !walk.isGone(place))
        walk.fault(`${text} of ${nameOf(place)} is in ${home}`);
  }
}

function compareNumbers(walk: Walk, place: Place): void {
  const own = walk.machine.chats(place.title, place.user).flatMap(ownMessages);
  const echoes = own.filter((message) => textIn(message) === "ok" && !message.forward_info);
  compareNumber(walk, "ok", place, echoes.length);
  compareNumber(walk, "forward", place, own.filter((message) => message.forward_info).length);
}

function compareNumber(walk: Walk, what: string, { title, user }: Place, there: number): void {
  const all = walk.saidAgain.filter(
    ({ what: one, place }) => one === what && place.title === title && place.user === user,
  );
  const most = all.reduce((sum, { count }) => sum + count, 0);
  const least = all.reduce(
    (sum, { mayBeGone, source, count }) => sum - (source && !source() ? count : mayBeGone),
    most,
  );
  if (there > most || there < least)
    walk.fault(`${what} in ${nameOf({ title, user })}: ${most} times, and there are ${there}`);
}
