/*
 * Lets Ana change her profile, her privacy and her blocked users, and checks in Ben's page what he
 * sees of it. The tests form one story: the second needs the profile that the first left open, and
 * the third begins there and closes the settings that the second left. None of them can run alone
 * or in another order.
 */
import { expect, it } from "vitest";
import type { Somebody } from "../telegram/program/Somebody.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { chooseFlag, coloursOf } from "./flag.ts";
import { closeSettings, openSettings } from "./openSettings.ts";

/**
 * Mixes emoji of several code points, an ampersand and three scripts, one of them written from
 * right to left, which must arrive unchanged.
 */
const bio = "Bakes 🥐, walks 🐕‍🦺 & 读书 — قهوة";

/** Each test goes on where the one before it ended. */
describeOutcomes("people", ({ ana, ben }) => {
  // Contacts have the names that one gave them.
  ben.account.people.get(ana.account.me)!.isContact = false;
  // Pages can lie over one another with buttons of the same name; the last in the document is
  // taken. A string also matches as part of a longer name.
  const button = ({ page }: Somebody, name: string | RegExp) => page.getByRole("button", { name }).last();
  const back = ({ page }: Somebody) => page.getByRole("button", { name: "Back", exact: true }).last().click();
  const name = "Ana-Sofía Lima de Souza";

  it("see what somebody tells of themselves", async () => {
    const { page } = ana.user;
    const edit = async (row: RegExp, text: string) => {
      await button(ana.user, row).click();
      const field = page.getByRole("textbox").last();
      await field.fill(text);
      await button(ana.user, "Save").click();
      // The next edit takes the last text field of the page, so this one must be gone before.
      await field.waitFor({ state: "detached" });
    };
    await openSettings(ana.user, "Edit profile");
    await button(ana.user, "Change avatar").click();
    await chooseFlag(page, button(ana.user, /^Photo avatar/));
    await edit(/^First name/, name);
    await edit(/^Username/, "ana_bakes");
    await edit(/^Bio/, bio);

    await ben.user.open(name);
    await ben.user.bubbles.getByRole("button", { name }).first().click();
    const profile = ben.user.page.getByRole("group", { name });
    // With a username set, this is shown in place of the number.
    await profile.getByText("ID: ana_bakes").waitFor();
    await profile.getByText(bio).first().waitFor();
    const photo = profile.getByRole("button", { name: "Image 1" }).locator("img");
    // All three stripes in this order show that the picture was neither mirrored nor cut down to a
    // part of itself.
    expect(await coloursOf(photo)).toEqual(["red", "green", "blue"]);
  });

  it("don't see what is nobody's business", async () => {
    const profile = ben.user.page.getByRole("group", { name });
    // Calls and "Online" must be visible first, or their absence after the change would prove
    // nothing.
    await button(ben.user, "Add friend").click();
    await button(ben.user, "Audio/video call").waitFor();
    await profile.getByText("Online", { exact: true }).waitFor();
    await openSettings(ana.user, "Privacy and security");
    for (const row of [/^Last seen/, /^Profile photo/, /^Voice call/]) {
      await button(ana.user, row).click();
      await ana.user.page.getByRole("radio", { name: "Nobody" }).click();
      await back(ana.user);
    }
    // Ben's profile stays open all the while, so the change has to reach it by itself. The counts
    // below don't wait and therefore come after these two.
    await profile.getByText("Recently online").waitFor();
    await button(ben.user, "Audio/video call").waitFor({ state: "detached" });
    expect(await profile.getByRole("img").count()).toBe(0);
    expect(await profile.getByRole("button", { name: "Image 1" }).count()).toBe(0);
  });

  it("don't reach whoever blocked them, and do again once they are forgiven", async () => {
    const { page } = ana.user;
    await button(ben.user, "Send message").click();
    await ben.user.send("Why don’t you answer?");
    await closeSettings(ana.user);
    await ana.user.open("Ben Bauer");
    await ana.user.choose("Why don’t you answer?", "Delete");
    const question = page.getByRole("alertdialog");
    // Both boxes are set explicitly: the question stays in the chat, which the comparison at the
    // end expects, and only the sender is blocked.
    await question.getByRole("checkbox", { name: "Delete this message" }).uncheck();
    await question.getByRole("checkbox", { name: "Block sender" }).check();
    await question.getByRole("button", { name: "Delete" }).click();
    await page.getByText("You blocked this person").waitFor();
    await ben.user.send("Hello?");
    // To Ben it looks sent like any other message; nothing tells him that he is blocked.
    await ben.user.seeSent("Hello?");

    await openSettings(ana.user, "Privacy and security");
    await button(ana.user, "Blocked users").click();
    await button(ana.user, "Unblock").click();
    await page.getByText("No blocked users").waitFor();
    await back(ana.user);
    await closeSettings(ana.user);
    await ben.user.send("Sorry for that");
    // That "Hello?" never came can't be waited for. Once this later message is there, its absence
    // from the list counts.
    await ana.user.bubble("Sorry for that").waitFor();
    const heard = await ana.user.texts();
    expect(
      heard.filter((text) => text.startsWith("Ben Bauer")).map((text) => text.split(", ").at(-1)),
    ).toEqual(["Why don’t you answer?", "Sorry for that"]);
  });
});
