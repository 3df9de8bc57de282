/*
 * Follows messages between two users through saving, searching, forwarding, voting and a bot's
 * menu, and checks mostly the label that a screen reader gets. Some messages are written straight
 * into the simulated server, others are made by clicking, and the result is read in the page of
 * whoever receives them. Chats and messages remain from test to test, so each test looks for words
 * of its own or takes only the last messages.
 */
import { expect, it } from "vitest";
import { Others } from "../telegram/Others.ts";
import type { End } from "../telegram/program/TwoEnds.ts";
import type { ServerMessage } from "../telegram/world/ServerMessage.ts";
import { makePoll } from "../telegram/world/ServerPoll.ts";
import { peerOf } from "../telegram/world/tlPeer.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

describeOutcomes("messages", ({ ana, ben, group, chat, write }) => {
  // Has commands and nothing else to offer, which the last test relies on.
  const bot = ana.account.addPerson({
    id: 1100,
    firstName: "Kiln Bot",
    bot: { commands: [["heat", "how hot it is"]] },
  });
  // Lets somebody other than Ana speak: what write sends appears under her name.
  const others = new Others(ana.account);

  /** Opens the menu of a message, and takes what has exactly this name. */
  const choose = async ({ user }: End, words: string, action: string) => {
    await user.bubble(words).getByText(words).first().click({ button: "right" });
    await user.page.getByRole("menuitem", { name: action, exact: true }).click();
  };
  /** A message as a screen reader says it, without its time. */
  const heard = async ({ user }: End, words: string) => {
    const bubble = user.bubble(words);
    await bubble.waitFor();
    // Turns "Ana Lima, 12:34, Hello" into "Ana Lima: Hello". Only the first time is replaced.
    return (await bubble.getAttribute("aria-label"))!.replace(/, \d\d:\d\d,/, ":");
  };

  it("are still by whoever wrote them once they are saved, and nobody is blocked there", async () => {
    const recipe = "My recipe:\n2 eggs 🥚, 100 g sugar";
    others.say(chat, ben.account.me, recipe);
    await ana.user.open("Ben Bauer");
    await choose(ana, "My recipe", "Save to Saved Messages");
    await ana.user.open("Saved Messages");
    // The line break of the recipe is a space in the label.
    expect(await heard(ana, "My recipe")).toBe(
      "Ben Bauer: Forwarded from Ben Bauer, My recipe: 2 eggs 🥚, 100 g sugar",
    );
    await choose(ana, "My recipe", "Delete");
    const dialog = ana.user.page.getByRole("alertdialog");
    // Waiting fails if several elements match, so this also demands that there is just one
    // checkbox. A second one, for blocking the sender, would end the test here.
    await dialog.getByRole("checkbox").waitFor();
    await dialog.getByRole("button", { name: "Cancel" }).click();
    await ana.user.bubble("My recipe").getByRole("button", { name: "Ben Bauer" }).click();
    // This is Ben's number: his name in the saved message leads to him, not to Ana who saved it.
    await ana.user.page.getByText("ID: 1002").waitFor();
  });

  it("bear the names of their writers among what is found or pinned in Saved Messages, too", async () => {
    const { page } = ana.user;
    const date = 1_700_000_000;
    const place = { saved_from_peer: chat.peer, saved_from_msg_id: 1 };
    // The writer is given either as an account or as a mere name, and both have to appear in the
    // lists.
    const saved = (text: string, from: Partial<NonNullable<ServerMessage["forwarded"]>>) =>
      write(ana.account.savedMessages, text, {
        forwarded: { _: "messageFwdHeader", date, ...place, ...from },
      });
    saved("Blue glaze", { from_id: peerOf(ben.account.me) });
    saved("White glaze", { from_name: "Mira 🌻" });
    write(ana.account.savedMessages, "My own glaze");
    await ana.user.open("Saved Messages");
    await choose(ana, "Blue glaze", "Pin");
    await page.getByRole("button", { name: "Chat Info" }).click();
    await page.getByRole("button", { name: "Pinned Messages" }).click();
    await page.getByRole("button", { name: "Ben Bauer, Blue glaze" }).waitFor();
    await page.getByRole("button", { name: "Back" }).last().click();
    await page.getByRole("button", { name: "Search chat history" }).click();
    await page.getByRole("searchbox").last().fill("glaze");
    const found = page.getByRole("main").getByRole("listitem").filter({ hasText: "glaze" });
    // The texts below are read at once, without waiting, so all three results must be there first.
    await expect.poll(() => found.count()).toBe(3);
    // Takes the first of the known names in a row; a row without any gives undefined and fails the
    // comparison.
    const writers = (await found.allInnerTexts()).map((one) => /Ana Lima|Ben Bauer|Mira 🌻/.exec(one)?.[0]);
    // The newest comes first, so this is the reverse of the order in which they were written.
    expect(writers).toEqual(["Ana Lima", "Mira 🌻", "Ben Bauer"]);
  });

  it("are passed on in their order, without their writers and captions if so wished", async () => {
    const { page } = ana.user;
    const words = ["First the eggs 🥚", "然后是糖", "Then the oven:\n180 °C"];
    for (const text of words) write(group, text);
    await ana.user.open("Picnic");
    // The last message is selected first and the other two after it. They must arrive in the order
    // of the chat, not in that of the clicks.
    await choose(ana, "180 °C", "Select multiple");
    for (const text of ["eggs", "然后是糖"]) await ana.user.bubble(text).click();
    await page.getByRole("toolbar").getByRole("button", { name: "Forward" }).click();
    await page.getByRole("checkbox", { name: "Remove sender" }).click();
    await page.getByRole("main").getByRole("option", { name: "Ben Bauer" }).last().click();
    await ben.user.open("Ana Lima");
    await ben.user.bubble("180 °C").waitFor();
    // The chat has older messages, so only as many as were forwarded are compared. That their
    // labels lack "Forwarded from" shows that the sender was removed.
    const all = (await ben.user.texts()).slice(-words.length);
    expect(all.map((one) => one.replace(/, \d\d:\d\d,/, ":"))).toEqual([
      "Ana Lima: First the eggs 🥚",
      "Ana Lima: 然后是糖",
      "Ana Lima: Then the oven: 180 °C",
    ]);
  });

  it("that several people may answer tell everybody what came out", async () => {
    const plan = { question: "What do you bring?", answers: ["Plates", "Blankets, two", "陶瓷杯"] };
    const more = { multiple_choice: true, public_voters: true };
    write(group, "", { poll: makePoll(ana.account.nextNumber(), plan, more) });
    // Several answers are marked before the vote is cast. The button for retracting appears once
    // the vote counts, so the next voter starts from there.
    const answer = async ({ user }: End, ...chosen: string[]) => {
      await user.open("Picnic");
      const poll = user.bubble(plan.question);
      for (const one of chosen) await poll.getByText(one).click();
      await poll.getByRole("button", { name: "Vote" }).click();
      await poll.getByRole("button", { name: "Retract vote" }).waitFor();
    };
    await answer(ben, "Plates", "陶瓷杯");
    await answer(ana, "Plates");
    // Ben voted first, so his page has to learn of Ana's vote before its label is read.
    await ben.user.bubble(plan.question).getByText("2 votes").waitFor();
    expect(await heard(ben, plan.question)).toBe(
      "Ana Lima: [Poll] What do you bring?, Plates 100% Your answer, Blankets, two 0%, 陶瓷杯 50% Your answer",
    );
  });

  it("name the channel that they were forwarded from beside whoever signed there", async () => {
    // Both accounts need to know the channel, as its title is shown to Ben while Ana's side writes
    // the message.
    for (const { account } of [ana, ben]) account.openChat("channel", 801, { title: "Daily" });
    const from = { from_id: peerOf(-801), channel_post: 5, post_author: "Ben Bauer", date: 1_700_000_000 };
    write(group, "New glazes", { forwarded: { _: "messageFwdHeader", ...from } });
    await ben.user.open("Picnic");
    expect(await heard(ben, "New glazes")).toBe("Ana Lima: Forwarded from Daily (Ben Bauer), New glazes");
  });

  it("of a bot with commands alone have these in their menu, and no mini app", async () => {
    others.say(bot, bot.id, "Hello");
    await ana.user.open("Kiln Bot");
    const { page } = ana.user;
    await page.getByRole("button", { name: "Menu", exact: true }).click();
    const menu = page.getByRole("dialog", { name: "Menu" });
    await menu.waitFor();
    // The whole list is compared, so any button besides the command would fail.
    expect(await menu.getByRole("button").allInnerTexts()).toEqual(["/heat\nhow hot it is"]);
    await page.keyboard.press("Escape");
    // To the library every bot is.
    expect(await page.getByRole("main").getByText("Online").count()).toBe(0);
  });
});
