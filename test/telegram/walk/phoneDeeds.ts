/*
 * Lets the user write, delete, edit and read on a second device while the program may be busy with
 * the same messages. Each change is told to `walk.written` before it is made in the town, so that
 * the record of words is ready when the program hears of it. An action that finds nothing suitable
 * returns undefined and changes nothing.
 */
import type { ServerMessage } from "../world/ServerMessage.ts";
import type { Action } from "./Action.ts";
import { messagesIn, type Place } from "./Place.ts";
import { readElsewhere } from "./readElsewhere.ts";
import type { WritingWalk } from "./WritingWalk.ts";
import { wordsIn } from "./WrittenWords.ts";

/** A text of the user's own, which may have arrived just now. */
function someOwnText(walk: WritingWalk, place: Place): ServerMessage | undefined {
  const own = messagesIn(place).filter(({ from, text, media, forwarded }) => {
    const words = wordsIn(text);
    // Every word has to be known as a text, and there must be one, because `every` is true for an
    // empty list.
    const isText = words.length > 0 && words.every(walk.written.isText);
    return from === place.chat.me && !media && !forwarded && isText;
  });
  // Seven times in ten the newest is taken, otherwise any. Without own texts both ways give
  // undefined.
  return walk.random() < 0.7 ? own.at(-1) : own[Math.floor(walk.random() * own.length)];
}

/** What the user does on another device. */
export const phoneDeeds: readonly Action<WritingWalk>[] = [
  {
    name: "writes on the phone",
    often: 2,
    act: (walk) => {
      const place = walk.somePlace();
      const { chat, thread, town } = place;
      // Tested before new words are made, so a channel uses none up.
      if (chat.isBroadcast) return undefined;
      const word = walk.newWords();
      walk.written.typed(word, place);
      walk.written.sent([word], { isText: false });
      town.others.say(chat, chat.me, word, { thread: thread && chat.threadOf(thread) });
      return word;
    },
  },
  {
    name: "deletes on the phone",
    often: 4,
    act: (walk) => {
      const place = walk.somePlace();
      const message = someOwnText(walk, place);
      // An edit that finds nothing any more leaves its words in the field.
      if (!message || !walk.written.edits(wordsIn(message.text)[0]!, "phone")) return undefined;
      walk.written.deleted(wordsIn(message.text));
      place.town.others.remove(place.chat, message);
      return message.text;
    },
  },
  {
    name: "edits on the phone",
    often: 2,
    act: (walk) => {
      const place = walk.somePlace();
      const message = someOwnText(walk, place);
      if (!message || !walk.written.edits(wordsIn(message.text)[0]!, "phone")) return undefined;
      const before = message.text;
      walk.read.learnWords();
      // New words are added behind the old ones, so the message can still be found by its first
      // word: "m7." becomes "m7. m8.".
      place.town.others.edit(place.chat, message, `${before} ${walk.newWords()}`);
      return `${before}: ${message.text}`;
    },
  },
  {
    name: "reads on the phone",
    act: readElsewhere,
  },
];
