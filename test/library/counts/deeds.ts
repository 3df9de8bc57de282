/*
 * Holds the deeds from which a counted day picks, each with a weight and an action. An action
 * changes the simulated Telegram or the program's models, and records in the day's `readings` what
 * the user has read by it, so that the comparison afterwards knows what to expect. Its answer
 * completes the name to a line of the log, while undefined means that nothing was done. Random
 * choices go through the day, which keeps steps repeatable.
 */
import { delay } from "../../../src/base/timing.ts";
import { ChatListActions } from "../../../src/chats/model/ChatListActions.ts";
import { messageIdStep } from "../../../src/tdlib/messageIdStep.ts";
import { type CountedDay, whenLoaded } from "./CountedDay.ts";
import type { Place, Reading } from "./Readings.ts";

interface Deed {
  readonly name: string;
  /** How many times as likely it is as the others. */
  readonly often?: number;
  /** Gives more about it, or nothing when it can't be done. */
  readonly act: (day: CountedDay) => string | undefined | Promise<string | undefined>;
}

/** So long everybody takes from reading to what hides it, or ends the program. */
const handMs = 300;

const readingOf = ({ ghostMode }: CountedDay): Reading =>
  ghostMode.suppressReadReceipts ? "secretly" : "openly";

function write(day: CountedDay, place: Place, count: number): string {
  const { chat, topic } = place;
  const thread = topic && chat.threadOf(topic.id);
  const texts = Array.from({ length: count }, () => {
    // In a chat with one person that person writes, in a broadcast channel the channel itself
    // under its negative id, and elsewhere one of the writers.
    const who = chat.kind === "user" ? chat.id : chat.isBroadcast ? -chat.id : day.pick(day.writers);
    const message = day.others.say(chat, who, day.newWords(), { thread });
    // While the line is down the program hears of no single message, so these aren't open to
    // deletion.
    if (!day.night) day.delivered.add(message);
    return message.text;
  });
  // Needs at least one text. Three of them read like "m4 to m6 in" and the name.
  return `${texts[0]}${count > 1 ? ` to ${texts.at(-1)}` : ""} in ${day.nameOf(place)}`;
}

/** Reads so many of the next unread messages in the open conversation, as far as they can be loaded. */
async function readOn(day: CountedDay, most: number): Promise<string | undefined> {
  const { open } = day;
  // Without a line nobody loads more.
  if (!open || (day.night && !open.model.isInitialLoadDone)) return undefined;
  await whenLoaded(open);
  const { model } = open;
  const wanted = day.readings.unread(open).slice(0, most);
  const [first] = wanted;
  if (!first) return undefined;
  const idOf = ({ id }: { readonly id: number }) => id * messageIdStep;
  // The loops have no body: they load until the wanted message is there or nothing more comes.
  while (!day.night && !model.message(idOf(first)) && (await model.loadOlder()));
  while (!day.night && !model.message(idOf(wanted.at(-1)!)) && (await model.loadNewer()));
  // In its forum as a whole a topic is read only once all that is unread of it is loaded.
  while (!day.night && open.chat === day.forum && !open.topic && (await model.loadNewer()));
  // Fewer messages than wanted may be loaded, above all without a line, so reading goes only as
  // far as the last one that is.
  const last = wanted.findLast((message) => model.message(idOf(message)));
  // Without the first one there would be a gap, yet `read` below records everything up to `last`.
  if (!last || !model.message(idOf(first))) return undefined;
  model.see(model.messages.map(({ id }) => id).filter((id) => id <= idOf(last)));
  // The records use Telegram's own ids, the model those of the library, hence `last.id` here and
  // `idOf(last)` above.
  day.readings.read(open, readingOf(day), last.id);
  // Of a forum's other topics Telegram may hear as well.
  if (!day.ghostMode.suppressReadReceipts) day.readings.confess(open, "perhaps openly");
  return `up to ${last.text} in ${day.nameOf(open)}`;
}

/** What happens on a day, by the user's hands and without them. */
export const deeds: readonly Deed[] = [
  { name: "others write", often: 6, act: (day) => write(day, day.somePlace(), day.upTo(5)) },
  {
    name: "others delete",
    often: 3,
    act: (day) => {
      const place = day.somePlace();
      const { chat, topic } = place;
      const messages = topic ? chat.thread(topic.id) : chat.messages;
      // Takes a few messages from somewhere near the end, not always the last ones. Of 20
      // messages, draws of 5 and 2 give the 16th and 17th, and of these only delivered ones go.
      const some = messages
        .slice(-day.upTo(12))
        .slice(0, day.upTo(4))
        .filter((message) => day.delivered.has(message));
      if (some.length === 0) return undefined;
      day.others.remove(chat, ...some);
      return `${some.map(({ text }) => text).join(" ")} in ${day.nameOf(place)}`;
    },
  },
  {
    name: "others edit",
    act: (day) => {
      const place = day.somePlace();
      const message = day.pick(day.readings.unread(place));
      if (!message || message.action) return undefined;
      // Kept because the edit changes the message itself.
      const before = message.text;
      day.others.edit(place.chat, message, day.newWords());
      return `${before} to ${message.text} in ${day.nameOf(place)}`;
    },
  },
  {
    name: "the phone reads",
    often: 3,
    act: async (day) => {
      const place = day.pick(day.places);
      const { chat, topic } = place;
      const message = day.pick(day.account.unreadIn(chat, topic));
      if (!message) return undefined;
      const peer = { _: "inputPeerChannel", channel_id: chat.id, access_hash: 0 } as const;
      const read = { msg_id: topic?.id ?? 0, read_max_id: message.id };
      // A topic has a mark of its own, which is moved by naming the topic in `msg_id`. Other chats
      // are read as a whole.
      if (topic) await day.account.doElsewhere({ _: "messages.readDiscussion", peer, ...read });
      else day.others.readElsewhere(chat, message);
      day.readings.read(place, "elsewhere", message.id);
      return `up to ${message.text} in ${day.nameOf(place)}`;
    },
  },
  {
    name: "the phone mutes or unmutes",
    act: (day) => {
      const chat = day.pick(day.chats);
      // Changes no count of a chat, but the sums, which leave out muted chats.
      day.others.muteElsewhere(chat, !chat.mutedUntil);
      return day.nameOf({ chat });
    },
  },
  {
    name: "the user opens",
    often: 4,
    act: async (day) => {
      // `places` has only the topics of the forum, so the forum as a whole is added.
      const place = day.pick([...day.places, { chat: day.forum }]);
      day.enter(place);
      // Without a line the history may not come, so nobody waits for it.
      if (!day.night) await whenLoaded(day.open!);
      return day.nameOf(place);
    },
  },
  { name: "the user reads on", often: 8, act: (day) => readOn(day, day.upTo(10)) },
  {
    name: "the user goes to the end of",
    act: async (day) => {
      const { open } = day;
      if (!open || day.night) return undefined;
      await whenLoaded(open);
      // Jumps to the newest messages first, since only loaded ones are marked. The record below
      // has no last message and so covers everything.
      if (open.model.hasNewerMessages) await open.model.loadLatestHistory();
      await open.model.markLoadedMessagesRead();
      day.readings.read(open, readingOf(day));
      return day.nameOf(open);
    },
  },
  {
    name: "the user leaves",
    act: (day) => {
      const { open } = day;
      // Clears `day.open`, which is why it was taken out before.
      day.leave();
      return open && day.nameOf(open);
    },
  },
  {
    name: "the user marks as read",
    often: 2,
    act: async (day) => {
      const chat = day.pick(day.chats);
      const { account } = day.program;
      const row = account.chats.find(chat.chatId);
      // Nothing is done for a chat that the program doesn't know or shows as read.
      if (!row?.unreadCount || day.night) return undefined;
      await new ChatListActions(account, day.ghostMode).markRead(row);
      // Outside ghost mode this turns what was read in secret into "openly" as well: Telegram has
      // to know all of this chat afterwards.
      day.readings.read({ chat }, readingOf(day));
      return day.nameOf({ chat });
    },
  },
  {
    name: "the user marks as read",
    act: async (day) => {
      if (day.night) return undefined;
      await new ChatListActions(day.program.account, day.ghostMode).markListRead("main");
      for (const chat of day.chats) {
        // Of what was read in secret before, Telegram hears as much as it likes.
        if (!day.ghostMode.suppressReadReceipts) day.readings.confess({ chat }, "perhaps openly");
        // Has to follow `confess`. A secret reading would become "openly" here, which Telegram
        // must know, while "perhaps openly" is left as it is.
        day.readings.read({ chat }, readingOf(day));
      }
      return "everything";
    },
  },
  {
    name: "the user looks at",
    often: 2,
    act: async (day) => {
      if (day.night) return undefined;
      const { td, topics } = day.program.account;
      // Until the line is back, more may be missed.
      await td.whenUpToDate();
      await topics.of(day.forum.chatId).load();
      // Loading the topics tells how much is unread in them, not which messages, so the unread
      // ones are no longer open to deletion.
      day.countOnly({ chat: day.forum });
      // From here on `compare` wants exact counts for the forum and each topic.
      day.knowsTopics = true;
      return "the topics";
    },
  },
  {
    name: "ghost mode",
    often: 2,
    act: async ({ ghostMode }) => {
      await delay(handMs);
      // Changed in place, as an open conversation holds the same object.
      ghostMode.suppressReadReceipts = !ghostMode.suppressReadReceipts;
      return ghostMode.suppressReadReceipts ? "is on" : "is off";
    },
  },
  {
    name: "the program",
    act: async (day) => {
      // The open model belongs to the account that the new start replaces.
      day.leave();
      await delay(handMs);
      await day.program.end();
      await day.startProgram();
      return "starts anew";
    },
  },
  {
    name: "the line",
    often: 4,
    act: async (day) => {
      // Forgotten both when the line breaks and when it returns, since changes may have been
      // missed in between. The topics have to be looked at again.
      day.knowsTopics = false;
      if (day.night) day.night.end();
      day.night = day.night ? null : day.telegram.line.breakDown();
      // The library notices within half a second.
      while (day.night && day.program.account.td.hasLine) await delay(20);
      return day.night ? "breaks down" : "is there again";
    },
  },
];
