/*
 * Falls behind in a forum and catches up with one tap, first in the feed of all topics, then in
 * that of the long one. Both rounds post the same messages in a tunnel, but the button has to
 * count what belongs to the open feed: 150 + 1 = 151, then 150.
 */
import { expect, it } from "vitest";
import { addForum } from "../world/addForum.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("a forum's feeds, over the real library", ({ mia, program, account, others, ana, bob }) => {
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);

  it("count all that was missed in a tunnel, and one tap leads to the newest post", async () => {
    const { page } = mia;
    await mia.open("Town forum");
    await page.getByRole("main").getByRole("button", { name: "All topics" }).last().click();
    const post = (text: string) => page.getByRole("article", { name: text }).first();
    for (const [feed, missed, newest] of [
      ["All", 151, "Short note"],
      ["Long topic", 150, "Missed 150"],
    ] as const) {
      await page.getByRole("tab", { name: feed }).click();
      // The second round finds "Missed 150" from the first, so either post shows that the feed is
      // there before the tunnel begins.
      await post("Long 80").or(post("Missed 150")).first().waitFor();
      const tunnel = await program.enterTunnel();
      for (let number = 1; number <= 150; number++)
        others.say(forum, ana.id, `Missed ${number}`, { thread: forum.threadOf(long.id) });
      // Said last, this is the newest post among all topics, while "Missed 150" stays the newest
      // in its own.
      others.say(forum, bob.id, "Short note", { thread: forum.threadOf(short.id) });
      tunnel.end();
      await page.getByRole("button", { name: `${missed} new posts`, exact: true }).click();
      await expect.poll(() => page.getByRole("article").first().innerText()).toContain(newest);
      // They have done with all of it.
      const unread = () => account.unreadIn(forum, long).length;
      await expect.poll(unread).toBe(0);
    }
  });
});
