import { delay } from "../../../src/base/timing.ts";
import type { Action } from "./Action.ts";
import type { Place } from "./Place.ts";
import { phoneDeeds } from "./phoneDeeds.ts";
import type { WritingWalk } from "./WritingWalk.ts";
import { hasFieldIn, isFree, openPlace, sendByKey, sendFiles, sendSome, write } from "./writing.ts";

/** Others write, more than Telegram tells one by one. */
function chatter(walk: WritingWalk, place: Place): string {
  const { chat, thread, town } = place;
  const count = walk.pick([3, 40, 130, 300]);
  const texts = Array.from({ length: count }, () => {
    const from = chat.kind === "user" ? chat.id : chat.isBroadcast ? -chat.id : walk.pick(town.writers);
    return town.others.say(chat, from, walk.newWords(), { thread: thread && chat.threadOf(thread) }).text;
  });
  return `${count} from ${texts[0]} on in ${place.name}`;
}

/** Hours go by: the open chat goes on, and some others, and the user has a phone. */
async function passHours(walk: WritingWalk, open: Place | null): Promise<string> {
  walk.town.account.mostAtOnce = walk.pick([5, 30, 1000]);
  const busy = [open ?? walk.somePlace(), walk.somePlace(), walk.somePlace(walk.pick(walk.towns))];
  // Comments are written below the newest post.
  const isQuiet = ({ chat, town }: Place) => chat === town.channels.at(-1);
  const told = [...new Set(busy)].filter((place) => !isQuiet(place)).map((place) => chatter(walk, place));
  if (walk.random() < 0.5) {
    const { name, act } = walk.pick(phoneDeeds);
    told.push(`${name}: ${await act(walk)}`);
  }
  return told.join(", ");
}

async function greet(walk: WritingWalk): Promise<string> {
  await write(walk);
  return sendByKey(walk);
}

/** The user goes away in the middle of something, more often than not. */
async function maySend(walk: WritingWalk): Promise<string> {
  if (!isFree(walk) || walk.random() < 0.4) return "";
  const sent = await walk.pick([sendSome, sendSome, sendFiles])(walk);
  await delay(walk.pick([0, 0, 5, 50, 500]));
  return `sends ${sent}, `;
}

/** While the user is away. */
export const absences: readonly Action<WritingWalk>[] = [
  {
    name: "closes the laptop, and greets when it opens",
    often: 6,
    when: (walk) => isFree(walk) && !walk.night,
    act: async (walk) => {
      const { program, telegram } = walk;
      const sent = await maySend(walk);
      await walk.lookBack();
      const machine = program.sleep();
      const night = telegram.line.breakDown({ isSilent: walk.random() < 0.5 });
      const written = await passHours(walk, walk.here);
      machine.wake();
      night.end();
      return `${sent}${written}; ${await greet(walk)}`;
    },
  },
  {
    name: "ends the program, and greets the next day",
    often: 5,
    when: ({ night, barrier }) => !night && !barrier,
    act: async (walk) => {
      const place = walk.here ?? walk.pick(walk.town.places.filter(hasFieldIn(walk)));
      const sent = await maySend(walk);
      await walk.end("politely");
      const written = await passHours(walk, place);
      await walk.startProgram();
      await openPlace(walk, place);
      return `${sent}${written}; ${await greet(walk)}`;
    },
  },
  {
    name: "drives through a tunnel while writing",
    often: 3,
    when: (walk) => isFree(walk) && !walk.night,
    act: async (walk) => {
      const night = walk.telegram.line.breakDown({ isSilent: walk.random() < 0.5 });
      const sent = await sendSome(walk);
      await delay(walk.pick([0, 300, 3000]));
      night.end();
      return sent;
    },
  },
  {
    name: "the line flaps",
    often: 2,
    when: ({ night }) => !night,
    act: (walk) => {
      const waits = Array.from({ length: 12 }, () => walk.pick([50, 300, 1000]));
      const flap = async () => {
        for (const wait of waits) {
          walk.telegram.line.cut();
          await delay(wait);
        }
      };
      walk.flapping = flap();
      return undefined;
    },
  },
];
