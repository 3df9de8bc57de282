/*
 * Opens chats while the line is down and checks what has become of them once it is back: reactions
 * must be brought up to date, and what was read in ghost mode must stay untold. Each test runs a
 * whole simulated day and ends it even on failure. The order around the break matters, as the
 * program must have noticed the loss before the chat is entered.
 */
import { expect, it } from "vitest";
import { delay } from "../../src/base/timing.ts";
import { messageIdStep } from "../../src/tdlib/messageIdStep.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { CountedDay, whenLoaded } from "./counts/CountedDay.ts";

describeLibrary("once the line is back, a chat that was opened without it", () => {
  it("shows the reactions that its messages have by now", { timeout: 60_000 }, async () => {
    const day = new CountedDay(1);
    const { others, writers } = day;
    const news = day.chats.find(({ isBroadcast }) => isBroadcast)!;
    try {
      await day.start();
      const post = others.say(news, -news.id, "Post");
      others.react(news, post, writers[0]!, "👍");
      const { td, chats } = day.program.account;
      // The program has to know the post before the break, or it couldn't show it without a line.
      await expect.poll(() => chats.find(news.chatId)?.lastMessageId).toBe(post.id * messageIdStep);
      const night = day.telegram.line.breakDown();
      await expect.poll(() => td.hasLine, { timeout: 5000 }).toBe(false);
      day.enter({ chat: news });
      const { model } = day.open!;
      await whenLoaded(day.open!);
      model.see(model.messages.map(({ id }) => id));
      // Nobody tells the program of it.
      post.reactions.set(writers[1]!, ["👍"]);
      await delay(500);
      night.end();
      const count = () => model.message(post.id * messageIdStep)?.reactions?.[0]?.count;
      // One reaction was made before the break and one put straight into the server's data, so 2
      // can only come from asking again.
      await expect.poll(count, { timeout: 15_000 }).toBe(2);
    } finally {
      await day.end();
    }
  });

  it("tells nothing of what was read in ghost mode, though that is off by then", {
    timeout: 60_000,
  }, async () => {
    const day = new CountedDay(1);
    const { account, forum, ghostMode } = day;
    const topic = [...forum.topics.values()].find(({ title }) => title === "Long topic")!;
    try {
      await day.start();
      const { length: unread } = account.unreadIn(forum, topic);
      ghostMode.suppressReadReceipts = true;
      day.enter({ chat: forum, topic });
      await whenLoaded(day.open!);
      await day.open!.model.markLoadedMessagesRead();
      await delay(500);
      const night = day.telegram.line.breakDown();
      await expect.poll(() => day.program.account.td.hasLine, { timeout: 5000 }).toBe(false);
      // Entered with ghost mode on, which is switched off before the line returns. What was held
      // back must not be sent then.
      day.enter({ chat: forum, topic });
      ghostMode.suppressReadReceipts = false;
      night.end();
      await day.program.account.td.whenUpToDate();
      // Gives a late read receipt time to reach the server, where it would lower the unread count.
      await delay(1000);
      expect(account.unreadIn(forum, topic)).toHaveLength(unread);
    } finally {
      await day.end();
    }
  });
});
