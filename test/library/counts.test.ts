/*
 * Checks the program's unread counts over the real library against those of a simulated Telegram.
 * The first group lives seeded days step by step and stops at the first step that leaves a wrong
 * count; the others play out single situations that need a set order of events. Each test makes
 * its own `CountedDay`, starts it and ends it in a `finally`, so that the library and its
 * directory are released after a failure too.
 */
import { expect, it } from "vitest";
import { ChatListActions } from "../../src/chats/model/ChatListActions.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { CountedDay, whenLoaded } from "./counts/CountedDay.ts";

/**
 * `ZELK_COUNTS=7:200 npx vitest run test/library/counts` lives 200 steps of the day with the seed 7. Each step is the same
 * without the others: `7:3,8,12` lives only these three.
 */
const days = process.env.ZELK_COUNTS?.split(" ") ?? [
  "11:40",
  // Each of these once left a wrong count.
  "106:17,20,53,54,55,58",
  "209:11,32,49,52,69,70,71",
  "320:4,13,16,24,32,47,56,13,13,61",
  "323:17,18,22,26,29,31,33,36",
  "407:11,20,21,22,23,40,45",
  "1033:54,56,64,77,81,84,98,105,107,113",
  "8108:9,14,20,21,22,23,25,26,28,29,30",
  "8148:1,7,48,50,55,56,61",
  "8424:46",
  "8223:115,119,121,122,124,127,128",
];

describeLibrary("a day of reading leaves as much unread as Telegram has, less what was read here", () => {
  for (const which of days) {
    // A single number after the colon is a count, and only a comma makes a list: "11:40" lives the
    // steps 1 to 40, "8424:46" the steps 1 to 46, and "7:3,8,12" just three.
    const [seed, wanted = ""] = which.split(":");
    const steps = wanted.includes(",")
      ? wanted.split(",").map(Number)
      : Array.from({ length: Number(wanted) }, (_, index) => index + 1);
    // Ten seconds more for each step: "11:40" may take 520 seconds.
    it(which, { timeout: 120_000 + steps.length * 10_000 }, async () => {
      const day = new CountedDay(Number(seed));
      try {
        await day.start();
        for (const step of steps) {
          // A deed that fails or never ends becomes a finding like a wrong count, so that the log
          // is printed for it as well.
          const found = await day.step(step).catch((error: unknown) => [String(error)]);
          const same = `ZELK_COUNTS=${seed}:${step} goes the same way:`;
          expect(found, `${same}\n${day.log.join("\n")}\n`).toEqual([]);
        }
      } finally {
        await day.end();
      }
    });
  }
});

describeLibrary("a forum that is marked as read while somebody deletes the last message of a topic", () => {
  it("is read but for what comes then", { timeout: 60_000 }, async () => {
    const day = new CountedDay(1);
    const { forum, others, account } = day;
    const topic = [...forum.topics.values()].find(({ title }) => title === "Long topic")!;
    try {
      await day.start();
      const topics = day.program.account.topics.of(forum.chatId);
      await topics.load();
      const row = day.program.account.chats.find(forum.chatId)!;
      // Deliberately not awaited: the deletion and the new message have to come while the marking
      // is still under way.
      void new ChatListActions(day.program.account, day.ghostMode).markRead(row);
      others.remove(forum, forum.thread(topic.id).at(-1)!);
      others.say(forum, day.writers[0]!, "Came since", { thread: forum.threadOf(topic.id) });
      // First what Telegram has unread in the topic, then what the program shows. Only "Came
      // since" may be left in both.
      const unread = () => [account.unreadIn(forum, topic).length, topics.find(topic.id)?.unreadCount];
      await expect.poll(unread, { timeout: 10_000 }).toEqual([1, 1]);
    } finally {
      await day.end();
    }
  });
});

describeLibrary("a forum as a whole, from the first unread message to the last", () => {
  it("is read in a topic, too, that was last read long before", { timeout: 60_000 }, async () => {
    const day = new CountedDay(1);
    const { forum, others, account } = day;
    const [general, long, short] = [...forum.topics.values()];
    const say = (topic = general!) =>
      others.say(forum, day.writers[0]!, day.newWords(), { thread: forum.threadOf(topic.id) });
    for (let count = 0; count < 100; count++) say();
    // The mark of the short topic is left where it was, far behind the others. Of the 200 messages
    // that follow, every twentieth goes there, which makes 10, and 190 go to the general topic.
    for (const place of [forum, general!, long!]) place.readInbox = forum.newest!.id;
    for (let count = 0; count < 200; count++) say(count % 20 === 0 ? short : general);
    try {
      await day.start();
      const topics = day.program.account.topics.of(forum.chatId);
      await topics.load();
      day.enter({ chat: forum });
      await whenLoaded(day.open!);
      const { model } = day.open!;
      const readOn = async () => {
        const unread = model.messages.filter(({ id }) => id > model.readSoFar.upTo);
        // Sees at most 20 messages a turn and loads more while fewer than 40 were ahead. The end
        // is reached when the last loaded message is read, which is checked after loading, so
        // newly loaded messages keep it going.
        model.see(unread.slice(0, 20).map(({ id }) => id));
        if (unread.length < 40) await model.loadNewer();
        return model.messages.at(-1)!.id <= model.readSoFar.upTo;
      };
      // Each time Telegram has been told of what was read before.
      await expect.poll(readOn, { timeout: 40_000, interval: 200 }).toBe(true);
      const unread = () => [account.unreadIn(forum, short).length, topics.find(short!.id)?.unreadCount];
      await expect.poll(unread, { timeout: 10_000 }).toEqual([0, 0]);
    } finally {
      await day.end();
    }
  });
});

describeLibrary("chats that are all marked as read in ghost mode", () => {
  it("don't have Telegram asked for all their histories at once", { timeout: 60_000 }, async () => {
    const day = new CountedDay(1);
    const { account, ghostMode } = day;
    for (let id = 2001; id <= 2005; id++) {
      const chat = account.addPerson({ id, firstName: `Person ${id}` });
      for (let count = 0; count < 3; count++) account.addMessage(chat, id, day.newWords());
    }
    ghostMode.suppressReadReceipts = true;
    try {
      await day.start();
      const asked = () => {
        const chats = account.asked.flatMap((call) =>
          call._ === "messages.getHistory" ? account.chatOf(call.peer) : [],
        );
        // TDLib may ask for one of them twice.
        return new Set(chats).size;
      };
      // Chats whose history was asked for during the start are in the set already and don't count
      // as new ones below.
      const before = asked();
      const start = performance.now();
      await new ChatListActions(day.program.account, ghostMode).markListRead("main");
      await expect.poll(() => asked() - before).toBeGreaterThan(3);
      // More than three further chats must not be reached within 2.5 seconds, which shows that the
      // requests are spread out.
      expect(performance.now() - start).toBeGreaterThan(2500);
    } finally {
      await day.end();
    }
  });
});
