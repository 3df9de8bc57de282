import type * as td from "../../protocol/generated/td.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import { topicIdOf } from "../../simulator/state/topics.ts";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { UnfinishedEdits } from "../../src/chat/model/writing/UnfinishedEdits.ts";
import { Writing } from "../../src/chat/model/writing/Writing.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { retry } from "./deeds/changing.ts";
import { judgeChoices } from "./deeds/choosing.ts";
import { places, titles } from "./deeds/places.ts";
import { ownMessages, walkStart } from "./ownMessages.ts";
import type { Walk } from "./Walk.ts";
import { nameOf, type Place, textIn, wordsIn } from "./Words.ts";

/** So long everything may take once Telegram is willing and quick. */
const patienceMs = 60_000;
/** Until a chat shows what it was asked for, also when everything takes its time between the library and the page. */
const pageMs = 5000;
const mostPages = 10;
const mostRetries = 60;

type Homes = Map<string, string[]>;

/** Once the storm is over, each word must be where it belongs, once and in its order. */
export async function judge(walk: Walk): Promise<void> {
  const { machine, time } = walk;
  await calmDown(walk);
  if (walk.random() < 0.5) await walk.end("reload");
  await time.pass(patienceMs);
  const others = titles.filter((title) => !places.some((place) => place.title === title));
  for (const place of [...places, ...others.map((title) => ({ title }))]) await sendFailed(walk, place);
  walk.close();
  await time.pass(patienceMs);
  const homes: Homes = new Map();
  const add = (text: string, where: string) => {
    for (const word of wordsIn(text)) homes.set(word, [...(homes.get(word) ?? []), where]);
  };
  for (const title of titles) {
    const { td } = machine.run.account;
    for (const chat of machine.chats(title)) {
      readMessages(walk, chat, add);
      // Nothing can send forwards again that Telegram refused.
      for (const entry of outboxMemory.get(td, chat.id)?.entries ?? [])
        if (!(entry.state === "failed" && entry.forwarded))
          walk.fault(`Still on its way in ${title}: ${JSON.stringify(entry)}`);
    }
  }
  for (const place of places) await readField(walk, place, add);
  compare(walk, homes);
  compareNumbers(walk);
  judgeChoices(walk);
}

async function calmDown(walk: Walk): Promise<void> {
  const { machine, time } = walk;
  machine.run.endAfter(Number.POSITIVE_INFINITY);
  if (machine.run.isDead) await walk.end("machine");
  if (walk.model?.editing) walk.model.setEdit(undefined);
  walk.close();
  for (const name of Object.keys(machine.answers)) delete machine.answers[name];
  if (machine.isOffline) machine.setOffline(false);
  await time.pass(patienceMs);
}

/** Whatever Telegram refused can be sent now. */
async function sendFailed(walk: Walk, place: Place): Promise<void> {
  walk.open(place);
  await walk.time.pass(pageMs);
  const model = walk.model!;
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
  if (hasFailed()) walk.fault(`Can't be sent again in ${nameOf(place)}`);
}

/** What Telegram has. */
function readMessages(walk: Walk, chat: Chat, add: (text: string, where: string) => void): void {
  const { title } = chat.record;
  const topics = [...chat.topics.keys()];
  const placeOf = (message: td.message) => nameOf({ title, topic: topics.indexOf(topicIdOf(message)!) + 1 });
  let last = { sent: 0, text: "" };
  for (const message of ownMessages(chat).toReversed()) {
    if (message.forward_info) continue;
    const text = textIn(message);
    if (message.sending_state) walk.fault(`Never arrived in ${title}: "${text}"`);
    add(text, placeOf(message));
    for (const { edited, isLate, sent = 0, answers } of walk.words.in(text)) {
      if (edited || isLate) continue;
      if (answers && !answersIt(chat, message, answers)) walk.fault(`"${text}" answers another message`);
      if (sent < last.sent) walk.fault(`Out of order in ${title}: "${text}" behind "${last.text}"`);
      last = { sent, text };
    }
  }
  for (const message of chat.scheduled.values()) add(textIn(message), placeOf(message));
}

/** Unless the answered message is gone. */
function answersIt(chat: Chat, { reply_to }: td.message, id: number): boolean {
  if (!chat.messages.get(id)) return true;
  return reply_to?.["@type"] === "messageReplyToMessage" && reply_to.message_id === id;
}

/** What waits to be finished. */
async function readField(
  walk: Walk,
  place: Place,
  add: (text: string, where: string) => void,
): Promise<void> {
  const { account } = walk.machine.run;
  const writing = Writing.of(account, walk.chatAt(place).id, walk.topicAt(place));
  void writing.load();
  await walk.time.pass(pageMs);
  add(writing.message.text, nameOf(place));
}

function compare(walk: Walk, homes: Homes): void {
  const edits = places.flatMap((place) => {
    const unfinished = new UnfinishedEdits(walk.machine.run.account.td, walk.chatAt(place).id);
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
    if (found.length > 1 && !isContested) walk.fault(`Doubled: ${text} in ${found.join(" and ")}`);
    for (const home of found)
      if (home !== nameOf(place) && !edited) walk.fault(`${text} of ${nameOf(place)} is in ${home}`);
  }
}

function compareNumbers(walk: Walk): void {
  for (const title of titles) {
    const own = walk.machine.chats(title).flatMap(ownMessages);
    const echoes = own.filter((message) => textIn(message) === "ok" && !message.forward_info);
    compareNumber(walk, `"ok" in ${title}`, echoes.length);
    compareNumber(walk, `forwarded to ${title}`, own.filter((message) => message.forward_info).length);
  }
}

function compareNumber(walk: Walk, what: string, there: number): void {
  const all = walk.saidAgain.filter((said) => said.what === what);
  const most = all.reduce((sum, { count }) => sum + count, 0);
  const least = all.reduce((sum, { mayBeGone }) => sum - mayBeGone, most);
  if (there > most || there < least) walk.fault(`${what}: ${most} times, and there are ${there}`);
}
