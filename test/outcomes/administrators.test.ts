import { expect, it } from "vitest";
import { describeProgram } from "../telegram/program/describeProgram.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { addForum } from "../telegram/world/addForum.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";
import { Painter } from "./Painter.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const painter = new Painter();

describeProgram("who leads a group and a channel", ({ account, ana, bob, mia, others, program }) => {
  const choir = account.openChat(
    "channel",
    701,
    { title: "Choir", isMegagroup: true, username: "choir_on_tuesdays" },
    [account.me, ana.id, bob.id],
  );
  const plants = account.openChat("channel", 702, { title: "Plants", username: "mias_plants" }, [account.me]);
  for (const chat of [choir, plants]) account.addMessage(chat, account.me, "Welcome");

  const { group: talk } = addDiscussion(account, 710, [ana.id, bob.id]);
  talk.sendAs = plants;
  const { forum } = addForum(account, 720, [ana.id, bob.id]);
  forum.info.username = "town_forum";

  /** Under which name Telegram got the messages with these texts. */
  const writers = (chat: ServerChat, from: number) =>
    chat.messages
      .slice(from)
      .map(
        ({ from, text }) =>
          `${from === account.me ? "Mia" : from === plants.writerId ? "Plants" : from}: ${text}`,
      );
  const speakAs = async (name: string) => {
    await mia.page
      .getByRole("button", { name: /^Send as/ })
      .last()
      .click();
    await mia.page.getByRole("dialog").getByRole("button", { name }).click();
  };

  it("sends all photos under the name that was chosen as they were sent", async () => {
    await mia.open("Choir");
    const before = choir.messages.length;
    await speakAs("Plants");
    const buffer = await painter.corners(3000, 2000);
    await pickFiles(
      mia,
      "Image",
      ...[1, 2, 3, 4].map((index) => ({ name: `${index}.jpg`, mimeType: "image/jpeg", buffer })),
    );
    await mia.page.getByRole("button", { name: "Send as Plants" }).last().waitFor();
    await sendPicked(mia, "For sale");
    await speakAs("Mia");
    await mia.send("My own words");
    // A text may pass pictures on their way.
    await expect
      .poll(() => writers(choir, before).toSorted(), { timeout: 60_000 })
      .toEqual(["Mia: My own words", "Plants: ", "Plants: ", "Plants: ", "Plants: For sale"]);
    await mia.page.getByRole("button", { name: "Send as Mia" }).waitFor();
  });

  it("tries again under the name that stood there the first time", async () => {
    const before = choir.messages.length;
    await speakAs("Plants");
    choir.refusal = { code: 400, text: "MESSAGE_EMPTY" };
    await mia.send("Cuttings on Friday");
    await mia.seeRefusal("Cuttings on Friday");
    choir.refusal = undefined;
    await speakAs("Mia");
    await mia.choose("Cuttings on Friday", "Try Again");
    await mia.send("I bring cake");
    // What is written at once may pass the one that is tried again.
    await expect
      .poll(() => writers(choir, before).toSorted())
      .toEqual(["Mia: I bring cake", "Plants: Cuttings on Friday"]);
    await mia.page.getByRole("button", { name: "Send as Mia" }).waitFor();
    await expect.poll(() => choir.sendAs).toBe(account.savedMessages);
  });

  it("goes on under the old name when Telegram refuses the new one", async () => {
    await mia.open("Choir");
    const before = choir.messages.length;
    plants.refusal = { code: 400, text: "PREMIUM_ACCOUNT_REQUIRED" };
    await speakAs("Plants");
    await mia.page
      .getByRole("status")
      .filter({ hasText: /remium/ })
      .waitFor();
    for (const text of ["Who brings tea?", "I do"]) {
      await mia.send(text);
      await expect.poll(() => writers(choir, before).at(-1)).toBe(`Mia: ${text}`);
      await mia.page.waitForTimeout(300);
      await mia.page.getByRole("button", { name: "Send as Mia" }).waitFor();
    }
    plants.refusal = undefined;
  });

  it("comments under the name that stands beside the field", async () => {
    const { page } = mia;
    const before = talk.messages.length;
    const comment = async (text: string) => {
      await page.getByRole("textbox", { name: "Be kind" }).fill(text);
      await page.keyboard.press("Enter");
    };
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await page.getByRole("dialog").getByRole("button", { name: "Send as Plants" }).waitFor();
    await comment("We have seeds");
    await speakAs("Mia");
    await comment("So do I");
    await expect.poll(() => writers(talk, before)).toEqual(["Plants: We have seeds", "Mia: So do I"]);
    await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  });

  it("posts in a topic's feed under the name that stands there, on the sheet too", async () => {
    const { page } = mia;
    const before = forum.messages.length;
    await mia.open("Town forum");
    await page.getByRole("main").getByRole("button", { name: "All topics" }).last().click();
    await page.getByRole("tab", { name: "Long topic" }).click();
    await speakAs("Plants");
    await page.getByRole("button", { name: "Write a post…" }).last().click();
    const sheet = page.getByRole("dialog");
    await sheet.getByRole("button", { name: "Send as Plants" }).waitFor();
    await page.keyboard.type("Seeds for everybody");
    await sheet.getByRole("button", { name: "Post", exact: true }).click();
    await expect.poll(() => writers(forum, before)).toEqual(["Plants: Seeds for everybody"]);
  });

  it("leaves another administrator's correction in place", async () => {
    const post = others.say(plants, plants.writerId, "Open on Teusday");
    await mia.open("Plants");
    await mia.choose("Open on Teusday", "Edit");
    others.edit(plants, post, "Open on Tuesday");
    await expect.poll(() => mia.field.innerText()).toBe("Open on Tuesday");
    await mia.field.press("Enter");
    await expect.poll(async () => (await mia.field.innerText()).trim()).toBe("");

    await mia.choose("Open on Tuesday", "Edit");
    await mia.field.fill("Open on Tuesday, all day");
    others.edit(plants, post, "Closed on Tuesday");
    await mia.bubble("Closed on Tuesday").waitFor();
    await mia.field.press("Enter");
    await mia.page.getByText("The message was edited on another device in the meantime").waitFor();
    expect(plants.find(post.id)?.text).toBe("Closed on Tuesday");
    // They have seen it by now, and want their own words all the same.
    await expect.poll(() => mia.field.innerText()).toBe("Open on Tuesday, all day");
    await mia.field.press("Enter");
    await expect.poll(() => plants.find(post.id)?.text).toBe("Open on Tuesday, all day");
  });

  it("leaves the name that another administrator gave while the user was at it", async () => {
    const press = (name: string | RegExp) => mia.page.getByRole("button", { name }).last().click();
    const field = () => mia.page.getByRole("textbox", { name: "Group name" });
    const nameAfter = async (...typed: string[]) => {
      await press(/^Group name/);
      await field().waitFor();
      others.manage(choir, ana.id, (owner) => owner.rename(`${choir.info.title}!`));
      for (const text of typed) await field().fill(text);
      await mia.page
        .getByRole("heading", { name: choir.info.title, includeHidden: true })
        .first()
        .waitFor({ state: "attached" });
      await field().press("Enter");
      await field().waitFor({ state: "detached" });
    };
    await mia.open("Choir");
    await press("Chat Info");
    await press("Manage group");
    await nameAfter();
    await nameAfter("Chorus");
    await mia.page.getByText(/^Not saved, because it was changed elsewhere/).waitFor();
    expect(choir.info.title).toBe("Choir!!");
    await press(/^Group name/);
    expect(await field().inputValue()).toBe("Chorus");
    await field().press("Enter");
    await expect.poll(() => choir.info.title).toBe("Chorus");

    await press(/^Group name/);
    await field().fill("Chorus of the town");
    await program.end();
    others.manage(choir, ana.id, (owner) => owner.rename("Singers"));
    await program.start();
    await mia.open("Singers");
    await press("Chat Info");
    await press("Manage group");
    await press(/^Group name/);
    expect(await field().inputValue()).toBe("Chorus of the town");
    await field().press("Enter");
    await mia.page.getByText(/^Not saved, because it was changed elsewhere/).waitFor();
    expect(choir.info.title).toBe("Singers");
    others.manage(choir, ana.id, (owner) => owner.rename("Choir"));
  });

  it("shows what Telegram didn't delete, and deletes all that somebody wrote", async () => {
    // This one stays whatever happens.
    others.say(choir, bob.id, "", { action: { _: "messageActionChannelCreate", title: "Choir" } });
    const spam = Array.from({ length: 5 }, (_, index) =>
      others.say(choir, bob.id, `Cheap watches ${index + 1}`),
    );
    const isThere = () => spam.filter(({ id }) => choir.find(id)).length;
    await mia.open("Choir");
    const deleteAll = async () => {
      await mia.choose("Cheap watches 5", "Delete");
      await mia.page.getByRole("checkbox", { name: "Delete all from Bob Bauer" }).click();
      await mia.page.getByRole("button", { name: "Delete", exact: true }).last().click();
    };
    const refusal = { code: 400, text: "CHAT_ADMIN_REQUIRED" };
    account.rules.push(
      { method: "channels.deleteMessages", refusal, times: 1 },
      { method: "channels.deleteParticipantHistory", refusal, times: 1 },
    );
    await deleteAll();
    await mia.page.getByRole("status").filter({ hasText: "Could not apply action" }).waitFor();
    await mia.bubble("Cheap watches 1").waitFor();
    expect(isThere()).toBe(5);
    account.rules.length = 0;
    await deleteAll();
    await expect.poll(isThere).toBe(0);
    await mia.bubble("Cheap watches").waitFor({ state: "detached" });
  });
});
