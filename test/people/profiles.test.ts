import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import { idOf } from "../../simulator/world/people.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { appears } from "../support/appears.ts";
import { scanCode } from "../support/scanCode.ts";

declare const program: Program;

let page: Page;

/** One start for all: the last test leaves nobody signed in. */
beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 390, height: 844 } });
  await page.getByRole("option").filter({ hasText: "Canal Street 14" }).waitFor();
});
beforeEach(async () => {
  await answer({});
  await page.evaluate(() => {
    program.closePages();
    program.models!.drawer.close();
  });
});

/** How Telegram answers from now on. */
const answer = (rules: AnswerRules) =>
  page.evaluate((next) => {
    const answers = program.simulator.answers as Record<string, unknown>;
    for (const name of Object.keys(answers)) delete answers[name];
    Object.assign(answers, next);
  }, rules);

const button = (name: string) => page.getByRole("button", { name, exact: true });
const heading = (name: string) => page.getByRole("heading", { name });

const open = (who: Parameters<typeof idOf>[0], name = "") =>
  page.evaluate((input) => program.open("profile", input), { userId: idOf(who), name });

it("shows at once what is known and lets the user write, long before Telegram has answered", async () => {
  await answer({ "*": { takes: 600_000 } });
  await open("tomas", "Tom");
  await heading("Tomáš Novotný").waitFor();
  await button("Send message").dblclick();
  await page.locator("[contenteditable=true]").waitFor();
  await page.keyboard.press("Escape");
  await page.locator("[contenteditable=true]").waitFor({ state: "detached" });
  expect(await button("Send message").isVisible()).toBe(true);
});

it("keeps what can be tapped in its place while the rest loads", async () => {
  await answer({ getUserFullInfo: { takes: 300 }, getUserProfilePhotos: { takes: 700 } });
  await open("karin");
  const search = button("Search chat history Photos, videos, files, and more");
  await search.waitFor();
  const before = await search.boundingBox();
  await button("Image 1").waitFor();
  expect(await search.boundingBox()).toEqual(before);
});

it("says what couldn't be loaded, tries again, and follows changes", async () => {
  await answer({ getUserFullInfo: { refused: 1 } });
  await open("ana");
  await appears(page, "Couldn’t load this");
  await answer({});
  await button("Try again").click();
  await appears(page, "Rua do Almada 214, 4050-032 Porto");
  expect(await page.getByText("Couldn’t load this").count()).toBe(0);
  await page.evaluate((id) => {
    const { user } = program.models!.openAccounts.active.people.person(id)!;
    program.tell({ "@type": "updateUser", user: { ...user, first_name: "Anabela", phone_number: "" } });
  }, idOf("ana"));
  await heading("Anabela Ferreira").waitFor();
  expect(await page.getByText("+46").count()).toBe(0);
});

it("adds somebody once, and only when Telegram agrees", async () => {
  await answer({ addContact: { refused: 1 } });
  await open("tomas");
  await button("Add friend").click();
  await appears(page, "Could not add friend");
  await answer({});
  await button("Add friend").click();
  await appears(page, "Friend added");
  await button("Audio/video call").waitFor();
});

it("lets the user take back that they blocked somebody", async () => {
  await page.evaluate(async (user_id) => {
    const sender_id = { "@type": "messageSenderUser", user_id } as const;
    const block_list = { "@type": "blockListMain" } as const;
    const { td } = program.models!.openAccounts.active;
    await td.query({ "@type": "setMessageSenderBlockList", sender_id, block_list });
  }, idOf("grace"));
  await open("grace");
  await button("Unblock").click();
  await button("Audio/video call").waitFor();
});

it("offers nothing that a deleted account or a bot can't do", async () => {
  for (const type of ["userTypeDeleted", "userTypeBot"]) {
    await page.evaluate(
      ([id, kind]) => {
        const { user } = program.models!.openAccounts.active.people.person(id)!;
        program.tell({ "@type": "updateUser", user: { ...user, type: { "@type": kind } } });
      },
      [idOf("ben"), type] as const,
    );
    await open("ben");
    await button("Send message").waitFor();
    expect(await page.getByRole("button", { name: /call|friend$|secret/i }).count()).toBe(0);
    await page.keyboard.press("Escape");
  }
});

it.each(["light", "dark"] as const)(
  "shows a code that can be scanned from a %s screen",
  async (colorScheme) => {
    await page.evaluate((mode) => {
      program.models!.theme.mode = mode;
    }, colorScheme);
    await page.evaluate(() => program.open("qrCode", { name: "Mara" }));
    await page.getByRole("img", { name: "My QR code" }).waitFor();
    expect(await scan()).toBe("https://t.me/maralindqvist");
  },
);

it("opens a code that leads into a group or channel, and says when there is none", async () => {
  const show = (title: string) =>
    page.evaluate((name) => {
      const { chats } = program.models!.openAccounts.active;
      const { chatId } = chats.list("main").find((chat) => chat.title === name)!;
      program.open("qrCode", { name, chatId });
    }, title);
  await show("Canal Street 14");
  await page.getByRole("img", { name: "Group QR code" }).waitFor();
  expect(await scan()).toMatch(/^https:\/\/t\.me\/\+/);
  await page.keyboard.press("Escape");
  await show("City Trams");
  await page.getByRole("img", { name: "Channel QR code" }).waitFor();
  await page.keyboard.press("Escape");
  await show("Ana Ferreira");
  await appears(page, "No group QR code yet");
});

it("offers the user only what it knows to edit, and keeps what Telegram refused", async () => {
  await answer({ getUserFullInfo: { refused: 1 }, setUsername: { refused: 1 } });
  await page.evaluate(() => program.open("editProfile", {}));
  await appears(page, "Couldn’t load this");
  expect(await page.getByText("Bio", { exact: true }).count()).toBe(0);
  await button("Username @maralindqvist").click();
  const field = page.getByRole("textbox", { name: "Edit username" });
  // As it is copied from elsewhere.
  await field.fill("@mara_maps");
  await field.press("Enter");
  await appears(page, "Username unavailable");
  await answer({});
  await button("Try again").click();
  await page.getByText("Bio", { exact: true }).waitFor();
  await button("Username @maralindqvist").click();
  expect(await field.inputValue()).toBe("mara_maps");
  await field.press("Enter");
  await button("Username @mara_maps").waitFor();
});

it("takes only birthdays that there are", async () => {
  await page.evaluate(() => program.open("editProfile", {}));
  await page.getByRole("button", { name: /^Birthday/ }).click();
  const wheel = (name: string) => page.getByRole("spinbutton", { name });
  const shown = async () => [
    await wheel("day").getAttribute("aria-valuetext"),
    await wheel("day").locator("> *").count(),
  ];
  await wheel("day").getByText("31", { exact: true }).dispatchEvent("click");
  await wheel("month").getByText("2", { exact: true }).dispatchEvent("click");
  await expect.poll(shown).toEqual(["29", 29]);
  await wheel("year").getByText("1999", { exact: true }).dispatchEvent("click");
  await expect.poll(shown).toEqual(["28", 28]);
  await wheel("month").getByText("3", { exact: true }).dispatchEvent("click");
  await expect.poll(shown).toEqual(["31", 31]);
  await wheel("month").getByText("2", { exact: true }).dispatchEvent("click");
  await button("Done").click();
  await page.getByRole("button", { name: "Birthday 1999/2/28" }).waitFor();
});

it("tells whoever has the decoy PIN neither name nor number, and offers no account", async () => {
  await page.evaluate(() => program.openWithDecoyPin());
  await button("Me").click();
  const drawer = page.getByRole("dialog", { name: "My profile" });
  await drawer.getByRole("button", { name: "Album" }).click();
  await appears(page, "No photos yet");
  expect(await page.locator("body").innerText()).not.toMatch(/Mara|555|Add account/);
  await page.evaluate(() => {
    program.models!.appLock.lock();
    program.models!.appLock.verifyPin("1234");
  });
});

it("promises a way back to a removed account only where one is saved", async () => {
  await button("Mara Lindqvist").click();
  const question = async () => {
    await page.getByRole("button", { name: /\+1 202/ }).click({ button: "right" });
    await page.getByRole("menuitem", { name: "Remove" }).click();
    const text = await page.getByRole("alertdialog").innerText();
    await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
    return text;
  };
  await page.evaluate(() => program.models!.backups.deleteAll());
  expect(await question()).toContain("you have to sign in");
  await page.evaluate(() => program.models!.backups.backupActiveAccount());
  expect(await question()).toContain("can be restored from a saved backup");
});

it("parts from an account by keyboard alone", async () => {
  await button("Mara Lindqvist").press("Enter");
  const account = page.getByRole("button", { name: /\+1 202/ });
  await account.focus();
  await page.keyboard.press("Shift+F10");
  await page.getByRole("menuitem", { name: "Log Out" }).press("Enter");
  await page.getByRole("alertdialog").getByText("Mara Lindqvist (+1 202 555 0100)").waitFor();
  await page.getByRole("alertdialog").getByRole("button", { name: "Log Out" }).press("Enter");
  await appears(page, "Log in to Telegram");
});

const scan = () => scanCode(page.getByRole("img", { name: /QR code/ }));
