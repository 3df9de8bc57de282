/*
 * Drives the whole program in a browser page as Mia, while Ana and Bob act on the server's side.
 * Ana's channel-type megagroup and her basic group are filled before the tests, which then change
 * them through "others" and wait for the page to show it. The page and both chats are shared, so
 * the tests run in order and each begins by opening the chat it needs. Waiting for a visible text
 * is what keeps the two sides in step.
 */
import { expect, it } from "vitest";
import { describeProgram } from "../telegram/program/describeProgram.ts";
import { silence } from "../telegram/world/ServerMember.ts";
import { makePoll } from "../telegram/world/ServerPoll.ts";

describeProgram("groups over the real library", ({ mia, account, others, ana, bob }) => {
  const members = [ana.id, bob.id, account.me];
  const club = account.openChat("channel", 611, { title: "Ana's club", isMegagroup: true }, members);
  const family = account.openChat("group", 612, { title: "Ana's family" }, members);
  for (const chat of [club, family])
    for (const text of ["First", "Second", "Third"]) account.addMessage(chat, ana.id, text);

  it("what its owner does to a group shows in the open chat", async () => {
    await mia.open("Ana's club");
    await mia.bubble("First").waitFor();
    const says = (text: string) => mia.page.getByText(text, { exact: true }).waitFor();
    others.manage(club, ana.id, (owner) => owner.restrictAll(silence));
    await says("All members are muted");
    // An empty set of restrictions lifts the silence, which must bring the message field back
    // without opening the chat again.
    others.manage(club, ana.id, (owner) => owner.restrictAll({}));
    await mia.field.waitFor();
    others.manage(club, ana.id, (owner) => owner.remove(account.me));
    await says("You were removed from this group");
    expect(await mia.bubbles.count()).toBe(0);
    // Said while Mia is out of the group, so she can't receive it as it happens. It must still
    // appear once she is back, together with what was said before and after.
    others.say(club, bob.id, "Where is Mia?");
    others.manage(club, ana.id, (owner) => owner.add(account.me));
    others.say(club, bob.id, "There she is");
    await mia.field.waitFor();
    for (const text of ["First", "Where is Mia?", "There she is"]) await mia.bubble(text).waitFor();
  });

  it("a group that becomes a supergroup leads on to it, and back to what was written before", async () => {
    await mia.open("Ana's family");
    await mia.bubble("First").waitFor();
    await mia.field.fill("Wait for me");
    others.manage(family, ana.id, (owner) => owner.migrate());
    // The open chat now shows the new supergroup, where the three old messages aren't. The text
    // typed before the change must have stayed in the field, as Enter sends it next.
    await expect.poll(() => mia.bubbles.count()).toBe(1);
    await mia.field.press("Enter");
    // Looks on the server's side: the message must have gone to the successor and not to the group
    // that was left behind.
    await expect.poll(() => family.successor!.newest?.text).toBe("Wait for me");
    await mia.row("Ana's family").and(mia.page.locator("[aria-selected=true]")).waitFor();
    // After a reload nothing is left of what the page remembered, so the way back to the old
    // messages has to be found anew.
    await mia.page.reload();
    await mia.comeIn();
    await mia.bubble("Wait for me").waitFor();
    await mia.page.getByRole("button", { name: "Earlier messages" }).click();
    await mia.bubble("First").waitFor();
    // All that one can do with the group is done where it is now.
    await mia.page.getByRole("button", { name: "Chat Info" }).last().click();
    await mia.page.getByRole("button", { name: "Leave group" }).waitFor();
    await mia.page.getByRole("button", { name: "Back" }).last().click();
  });

  it("keeps the user's vote while others go on voting", async () => {
    await mia.open("Ana's club");
    const plan = { question: "When?", answers: ["Today", "Tomorrow"] };
    const question = others.say(club, ana.id, "", { poll: makePoll(901, plan) });
    const poll = mia.bubbles.filter({ hasText: "When?" });
    await poll.waitFor();
    others.vote(question, bob.id, 0);
    await poll.getByText(/^1 vote/).waitFor();
    await poll.getByRole("button", { name: "Tomorrow" }).click();
    await poll.getByText(/^2 votes/).waitFor();
    // This vote arrives after Mia's own. Today now has two of three votes, 67%, and Tomorrow one,
    // 33%, and the mark at Mia's answer must outlive the update.
    others.vote(question, ana.id, 0);
    await poll.getByText(/^3 votes/).waitFor();
    expect(await poll.innerText()).toMatch(/67%\s*Today\s*33%\s*Tomorrow/);
    await poll.getByRole("img", { name: "Your answer" }).waitFor();
  });

  it("invents no results for a poll that keeps them for its end", async () => {
    await mia.open("Ana's club");
    const plan = { question: "Where to?", answers: ["Sea", "Hills"] };
    const question = others.say(club, ana.id, "", {
      poll: makePoll(902, plan, { hide_results_until_close: true }),
    });
    const poll = mia.bubbles.filter({ hasText: "Where to?" });
    // Mia's vote would normally uncover the percentages. With the results held back she must see
    // the notice and no percent sign at all.
    await poll.getByRole("button", { name: "Sea" }).click();
    await poll.getByText("Results after the poll closes").waitFor();
    expect(await poll.innerText()).not.toContain("%");
    // The poll is closed before Bob's vote, so that the update following the vote already carries
    // the end. One vote for each answer then gives 50% and 50%.
    question.poll!.poll = { ...question.poll!.poll, closed: true };
    others.vote(question, bob.id, 1);
    await poll.getByText("Final results").waitFor();
    expect(await poll.innerText()).toMatch(/50%\s*Sea\s*50%\s*Hills/);
  });
});
