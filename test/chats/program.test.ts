/*
 * Drives the whole program in one shared page, by mouse, by keyboard and by bare clicks, and
 * checks the chat list, the actions of its rows and the pages that open over it. The tests run in
 * the order written and each hands the page on to the next with the list in view. Some changes
 * stay, such as the channel that was left, the PINs and the chats marked as read, and the last
 * test empties the main list, so tests can't be reordered freely.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { afterReading } from "../support/afterReading.ts";
import { appears } from "../support/appears.ts";
import { Pointer } from "../support/Pointer.ts";
import { restingBox } from "../support/restingBox.ts";
import { openProgram } from "./openProgram.ts";
import type { Program, StartOptions } from "./programPage.tsx";

declare const program: Program;

let page: Page;

/** One start for all: the tests leave the list as they found it, up to the one that empties it. */
beforeAll(async () => {
  // The card that the test of the read-later inbox taps. Its message can't be found in the
  // simulated account.
  const item = { chatId: 404, messageId: 1, chatTitle: "Old friends", read: true };
  const options: StartOptions = {
    preferences: { "account.0.readLater": JSON.stringify([item]) },
    simulator: {
      answers: { toggleChatIsPinned: { refused: 1, error: "The maximum number of pinned chats exceeded" } },
    },
  };
  page = await openProgram(options);
  // The archive's row comes late and moves the others down.
  await row("Group Assistant").waitFor();
});

/**
 * Matches any part of a row's text, not just its title. That is how the last test finds the
 * archive's row by the name of a chat in it.
 */
const row = (title: string) => page.getByRole("option").filter({ hasText: title });
/**
 * Takes everything the first ten rows show, so a changed badge or preview makes two lists differ
 * as much as a changed order does.
 */
const titles = async () => (await page.getByRole("option").allInnerTexts()).slice(0, 10);

/** Pulls a row to the left, off its actions. */
async function pull(title: string): Promise<Pointer> {
  // Rows change places while chats are arriving.
  const { x, y, width } = await restingBox(row(title));
  // The mouse button is still down when this returns. Whoever calls `pull` goes on moving and has
  // to release it.
  const mouse = await Pointer.press(page, "mouse", { x: x + width - 40, y: y + 30 }, { x: -50 });
  await mouse.move({ x: -50 });
  await row(title).getByText("Delete").waitFor();
  return mouse;
}

it("searches for all that is typed, from the moment of the click", async () => {
  const { x, y } = await restingBox(page.getByRole("button", { name: "Search" }));
  // Nothing waits for the page in between.
  const typed = [page.mouse.click(x + 20, y + 10), ...[..."hikers"].map((key) => page.keyboard.press(key))];
  await Promise.all(typed);
  await expect.poll(() => page.getByRole("searchbox").inputValue()).toBe("hikers");
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByRole("searchbox").waitFor({ state: "detached" });
});

it("can be used by keyboard alone, and puts a refused pin back", async () => {
  const before = await titles();
  await page.getByRole("button", { name: "Search" }).focus();
  await page.keyboard.press("Tab");
  // The list takes the focus with Tab, and three steps down have to end at "Slow Hikers", which
  // the label below confirms.
  for (let step = 0; step < 3; step++) await page.keyboard.press("ArrowDown");
  const active = await page.locator("[data-active]").getAttribute("aria-label");
  expect(active).toMatch(/^Slow Hikers, 37 unread messages, /);
  // The keyboard's way to a context menu, in place of a right click.
  await page.keyboard.press("Shift+F10");
  await page.getByRole("menuitem", { name: "Pin" }).waitFor();
  expect(await page.getByRole("menu", { name: "Slow Hikers" }).isVisible()).toBe(true);
  // No arrow key comes before it, so "Pin" has to be the item chosen when the menu opens.
  await page.keyboard.press("Enter");
  await appears(page, "Pin failed: pin limit reached");
  // The refusal was set up in `beforeAll`. A row that moved up before the answer came has to be
  // back in its place.
  expect(await titles()).toEqual(before);

  await afterReading(page);
  await page.keyboard.press("Enter");
  await page.getByRole("option").first().waitFor({ state: "hidden" });
  await page.keyboard.press("Escape");
  // Coming back from the chat, the keys must still be at the row they left.
  await page.locator("[data-active]").and(row("Slow Hikers")).waitFor();
});

it("opens a chat for a screen reader, which clicks the row itself", async () => {
  // Sends a click alone, with no pointer events before it. A row that opened only on press and
  // release would fail here.
  await row("Slow Hikers").dispatchEvent("click");
  await page.getByRole("heading", { name: "Slow Hikers" }).waitFor();
  await page.keyboard.press("Escape");
  await row("Slow Hikers").waitFor();
});

it("opens one row's actions at a time, and a tap closes them without opening the chat", async () => {
  // The second pull has to close what the first one opened, so only "Canal Street 14" shows its
  // actions after the loop.
  for (const title of ["Slow Hikers", "Canal Street 14"]) {
    const mouse = await pull(title);
    await mouse.move({ x: -100 });
    await mouse.release();
  }
  await row("Slow Hikers").getByText("Delete").waitFor({ state: "detached" });
  expect(await row("Canal Street 14").getByText("Delete").isVisible()).toBe(true);

  // Taps the left end of the row, away from the actions on its right.
  await page.mouse.click(20, (await row("Canal Street 14").boundingBox())!.y + 30);
  await row("Canal Street 14").getByText("Delete").waitFor({ state: "detached" });
  // On a phone an opened chat would hide the list, so a visible row shows that the tap did nothing
  // more.
  expect(await row("Canal Street 14").isVisible()).toBe(true);
});

it("hides a row's actions again when it is pulled back to where it was", async () => {
  const mouse = await pull("Slow Hikers");
  await mouse.move({ x: 100 });
  await mouse.release();
  await row("Slow Hikers").getByText("Delete").waitFor({ state: "detached" });
});

it("leaves a channel that is deleted, takes its row away and closes it beside the list", async () => {
  const phone = page.viewportSize()!;
  // At this width the chat stands beside the list, so both can be watched at once.
  await page.setViewportSize({ width: 1280, height: 800 });
  await row("City Trams").click();
  const heading = page.getByRole("main").getByRole("heading", { name: "City Trams" });
  await heading.waitFor();
  await row("City Trams").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Leave Channel" }).click();
  await row("City Trams").waitFor({ state: "detached" });
  await heading.waitFor({ state: "detached" });
  // The page is shared, and later tests count on the phone's layout.
  await page.setViewportSize(phone);
});

it("gives the caller the chosen chat and how to forward", async () => {
  await page.evaluate(() =>
    program.open("chatPicker", { titleKey: "chatForwardToTitle", showForwardOptions: true }),
  );
  await page.getByRole("checkbox", { name: "Remove caption" }).click();
  await page.getByRole("searchbox").fill("nobody of this name");
  await appears(page, "No chats found");
  await page.getByRole("searchbox").fill("okafor");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  // No earlier test opens a page with `program.open`, so the first result belongs to this picker.
  // A test put before this one that does so would break that.
  await page.waitForFunction(() => program.results.length > 0);
  const result = await page.evaluate(() => {
    const { chat, options } = program.results[0] as { chat: { title: string }; options: object };
    return { title: chat.title, options };
  });
  // Only one box was ticked: removing the caption brings `sendCopy` along.
  expect(result).toEqual({ title: "Ben Okafor", options: { removeCaption: true, sendCopy: true } });
});

it("asks once about a message that is gone, however often its card is tapped, and not when nobody can tell", async () => {
  await page.evaluate(() => program.open("readLaterInbox", {}));
  const card = page.getByRole("button", { name: "Old friends" });
  await page.evaluate(() => {
    const { td } = program.models!.openAccounts.active!;
    // Fails a single time. It first puts the prototype's method back on the client, so the next
    // request goes through as usual.
    td.query = async () => {
      td.query = Object.getPrototypeOf(td).query;
      throw new Error("No connection to the program's host");
    };
  });
  await card.click();
  await page.getByRole("status").getByText("Action failed").waitFor();
  // A lost connection says nothing about the message, so the program mustn't ask what to do with
  // it.
  expect(await page.getByRole("alertdialog").count()).toBe(0);
  // Both clicks happen in one go inside the page, before any answer can come between them.
  await card.evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  // Playwright refuses to click when a locator fits several elements, so a second dialog would
  // fail the test here.
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
});

it("takes a message that is unpinned out of the list of pinned ones", async () => {
  const chatId = await page.evaluate(() => {
    const chat = program
      .models!.openAccounts.active.chats.list("main")
      .find(({ title }) => title === "Scrapbook")!;
    program.open("pinnedMessages", chat);
    return chat.chatId;
  });
  await page.getByRole("button", { name: "Next meeting" }).waitFor();
  // Goes straight to the client, not through a button of the open page, which therefore has to
  // learn of the change by itself.
  await page.evaluate(
    (chat_id) => program.models!.openAccounts.active.td.query({ "@type": "unpinAllChatMessages", chat_id }),
    chatId,
  );
  await page.getByText("No pinned messages yet").waitFor();
  await page.evaluate(() => program.closePages());
});

it("says of a sticker set what another device has made of it", async () => {
  const setId = await page.evaluate(async () => {
    const { td } = program.models!.openAccounts.active;
    const sticker_type = { "@type": "stickerTypeRegular" } as const;
    const { sets } = await td.query({ "@type": "getInstalledStickerSets", sticker_type });
    program.open("stickerSet", { setId: BigInt(sets[0]!.id) });
    return sets[0]!.id;
  });
  // `exact` keeps "Add" from matching longer names that contain it.
  const button = (name: string) => page.getByRole("main").getByRole("button", { name, exact: true });
  await button("Remove").waitFor();
  // Neither installed nor archived: the open page has to offer "Add" in place of "Remove" without
  // being opened again.
  await page.evaluate(async (set_id) => {
    const { td } = program.models!.openAccounts.active;
    await td.query({ "@type": "changeStickerSet", set_id, is_installed: false, is_archived: false });
  }, setId);
  await button("Add").waitFor();
  await afterReading(page);
  await button("Add").click();
  await button("Remove").waitFor();
  await page.evaluate(() => program.closePages());
});

it("has no chat on any page for somebody with the decoy PIN", async () => {
  // Sets both PINs, locks the program and unlocks it with the decoy.
  await page.evaluate(() => program.openWithDecoyPin());
  await appears(page, "No chats yet");
  expect(await page.getByRole("option").count()).toBe(0);
  for (const [name, sign] of [
    ["archivedChats", "No chats yet"],
    ["readLaterInbox", "No items yet"],
    ["chatPicker", "No chats yet"],
  ] as const) {
    // All three pages get the same input, though the title is there for the picker.
    await page.evaluate((opened) => program.open(opened, { titleKey: "chatForwardToTitle" }), name);
    await appears(page, sign);
    expect(await page.getByRole("option").count()).toBe(0);
    expect(await page.getByText("Old friends").count()).toBe(0);
    await page.keyboard.press("Escape");
  }
  // Locks again and enters the owner's PIN, or the tests that follow would find no chats.
  await page.evaluate(() => {
    program.models!.appLock.lock();
    program.models!.appLock.verifyPin("1234");
  });
  await row("Slow Hikers").waitFor();
});

it("keeps the row that the keys went to above the tab bar", async () => {
  await page.getByRole("listbox").focus();
  const bar = (await page.getByRole("navigation").boundingBox())!;
  await expect
    .poll(async () => {
      // The end moves down while chats are arriving.
      await page.keyboard.press("End");
      // Looks at the upper 60 pixels of the row: with the bar at 740, its top may be at 680 at
      // most.
      return (await page.locator("[data-active]").boundingBox())!.y + 60;
    })
    .toBeLessThanOrEqual(bar.y);
});

it("marks all chats as read once, and takes the chosen folder along into another layout", async () => {
  const phone = page.viewportSize()!;
  // Fits a count such as "37" and a capped one such as "99+".
  const badge = page.getByRole("navigation").getByText(/^\d+\+?$/);
  const { x, y } = await restingBox(badge);
  // Dragging the badge upwards marks everything as read, after which no badge may be left.
  const mouse = await Pointer.press(page, "mouse", { x: x + 5, y: y + 5 }, { y: -30 });
  await mouse.move({ y: -60 });
  await mouse.release();
  await badge.waitFor({ state: "detached" });
  // The test before this one went to the end of the list.
  await page.getByRole("listbox").press("Home");
  await row("Slow Hikers").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Mark as unread" }).click();
  const marked = page.getByRole("option", { name: /^Slow Hikers, Marked as unread/ });
  await marked.waitFor();

  await page.getByRole("button", { name: "Chat folders" }).click();
  await page.getByRole("menuitemradio", { name: "Family" }).click();
  // "Family" doesn't hold this chat, so its row tells which folder is shown: gone here, back again
  // once all chats are chosen at the end.
  await marked.waitFor({ state: "detached" });
  const before = await titles();
  await page.setViewportSize({ width: 1280, height: 800 });
  // The separator belongs to the wide layout, so the titles are read only after the change has
  // happened.
  await page.getByRole("separator").waitFor();
  expect(await titles()).toEqual(before);
  await page.setViewportSize(phone);
  await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
  await marked.waitFor();
});

it("still leads to the archive when every chat is in it", async () => {
  const archive = row("Group Assistant");
  // Each round removes the chats whose rows are there now. Rows that come up afterwards are caught
  // by the next round, until none is left.
  await expect
    .poll(async () => {
      const ids = await page.getByRole("option").evaluateAll((rows) => rows.map((each) => each.id));
      // An id without a number at its end gives nothing. The archive's row is such a one, or the
      // count would never reach zero.
      const chatIds = ids.flatMap((id) => /-?\d+$/.exec(id) ?? []).map(Number);
      await page.evaluate((gone) => {
        const chat_list = { "@type": "chatListMain" };
        for (const chat_id of gone)
          program.tell({ "@type": "updateChatRemovedFromList", chat_id, chat_list });
      }, chatIds);
      return chatIds.length;
    })
    .toBe(0);
  await archive.click();
  await row("Viktor Halász").waitFor();
});
