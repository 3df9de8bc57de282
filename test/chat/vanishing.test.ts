/*
 * Runs the program in a real browser page and checks when a vanishing message of a secret chat
 * counts as seen. The measure is the number of covers, the buttons that hide such content: two at
 * the start, and one fewer once something was seen. Being locked or at another window must not use
 * a message up, even if its content finishes loading meanwhile. Focus is simulated by replacing
 * `document.hasFocus` and sending the matching event, since the event alone wouldn't change what
 * that function returns.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { sha256Hex } from "../../src/base/sha256Hex.ts";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

/**
 * Hidden ones are included because an open dialog can take the rest of the page out of the
 * accessibility tree, and the covers are counted then too.
 */
const covers = (page: Page) =>
  page.getByRole("button", { name: /^(Can be seen once|Gone 10 seconds after)/, includeHidden: true });

async function openSecretChat(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Search" }).click();
  await page.getByPlaceholder("Search").fill("Elif");
  // Below it is the ordinary one with the same person.
  await page.getByText("Elif Yıldız").first().click();
  await page.getByText("Tell him: taxes").last().waitFor();
}

it("a secret chat's texts can be copied, what vanishes can't, and its photo is gone once it was seen", async () => {
  const host = await runSetUpHost();
  const page = await openPage({ viewport: { width: 390, height: 844 }, locale: "en" });
  await page.goto(host.address);
  await openSecretChat(page);
  for (const [text, canCopy] of [
    ["Tell him: taxes", true],
    ["The cake. Look at it once", false],
  ] as const) {
    await page.locator("[data-bubble-row]").getByText(text).click({ button: "right" });
    // "Delete" is there for both messages. Waiting for it proves that the menu is up, so a missing
    // "Copy" isn't just a menu not drawn yet.
    await page.getByRole("menuitem", { name: "Delete" }).waitFor();
    expect((await page.getByRole("menuitem").allInnerTexts()).includes("Copy"), text).toBe(canCopy);
    await page.keyboard.press("Escape");
    // Without this wait the next round could read the items of the old menu.
    await page.getByRole("menuitem").first().waitFor({ state: "detached" });
  }

  const photo = page.getByRole("img", { name: "Image" });
  await expect.poll(() => covers(page).count()).toBe(2);
  await covers(page).first().click();
  await photo.waitFor();
  // Attached is enough, as the open photo may lie over the message. The message has expired by
  // now, yet the photo stays visible until it is closed.
  await page.getByText("[Expired photo]").waitFor({ state: "attached" });
  expect(await photo.isVisible()).toBe(true);
  expect(await page.getByRole("button", { name: "Save Image" }).isVisible()).toBe(false);
  await page.keyboard.press("Escape");
  await photo.waitFor({ state: "detached" });
  await expect.poll(() => covers(page).count()).toBe(1);
});

it("what was still loading when the program was locked stays to be seen", async () => {
  // The settings hold hashes of the PINs. 1234 opens the real chats, 9999 a decoy that shows "No
  // chats yet".
  const lock = {
    "zelk.appLock.enabled": true,
    "zelk.appLock.pinHash": sha256Hex("1234"),
    "zelk.appLock.decoyPinHash": sha256Hex("9999"),
  };
  const host = await runSetUpHost(lock);
  const page = await openPage({ viewport: { width: 390, height: 844 }, locale: "en" });
  const library = await LibraryTap.install(page);
  await page.goto(host.address);
  const setNetwork = (type: "networkTypeNone" | "networkTypeOther") =>
    library.ask({ "@type": "setNetworkType", type: { "@type": type } });
  const enter = async (pin: string) => {
    await page.getByText("Enter PIN").waitFor();
    await page.keyboard.type(pin);
  };
  const lookElsewhere = () =>
    page.evaluate(() => {
      // Focus comes before blur, so the program sees the window being left whatever state it was
      // in. The lock screen follows.
      for (const hasFocus of [true, false]) {
        document.hasFocus = () => hasFocus;
        window.dispatchEvent(new Event(hasFocus ? "focus" : "blur"));
      }
    });
  await enter("1234");
  for (const [index, comes] of ["canvas[role=img][width]", "video"].entries()) {
    await openSecretChat(page);
    // The network goes off before the click, so the content can't arrive until the program is
    // locked.
    await setNetwork("networkTypeNone");
    await covers(page).nth(index).click();
    // A handle, not a locator: locking takes the dialog out of the page, where a locator would no
    // longer find it, but the handle can still be searched.
    const dialog = await page.getByRole("dialog").elementHandle();
    await lookElsewhere();
    await page.getByText("Enter PIN").waitFor();
    await setNetwork("networkTypeOther");
    // Out of the page, with everything else.
    await expect.poll(() => dialog!.$(comes)).not.toBeNull();
    // Goes through the decoy and back to the real PIN, so the next round starts from the real list
    // of chats.
    await enter("9999");
    await page.getByText("No chats yet").waitFor();
    await lookElsewhere();
    await enter("1234");
  }
  await openSecretChat(page);
  await expect.poll(() => covers(page).count()).toBe(2);
});

it("what came while its reader was at another window stays to be seen", async () => {
  const host = await runSetUpHost();
  const page = await openPage({ viewport: { width: 390, height: 844 }, locale: "en" });
  await page.goto(host.address);
  await openSecretChat(page);
  const turn = (isHere: boolean) =>
    page.evaluate((hasFocus) => {
      document.hasFocus = () => hasFocus;
      window.dispatchEvent(new Event(hasFocus ? "focus" : "blur"));
    }, isHere);
  await expect.poll(() => covers(page).count()).toBe(2);
  await turn(false);
  // So long the program waits whether it is more than a gap.
  await page.waitForTimeout(500);
  await covers(page).last().click();
  // State 4 means the video has enough data to play, so the wait below can't pass merely because
  // it was still loading.
  await page.waitForFunction(() => document.querySelector("video")?.readyState === 4);
  // It would be gone ten seconds later.
  await page.waitForTimeout(11_000);
  expect(await covers(page).count()).toBe(2);
  await page.keyboard.press("Escape");
  await covers(page).first().click();
  await page.getByRole("img", { name: "Image" }).waitFor();
  // Leaves time for a wrong expiry to show; the photo may expire only after the focus is back.
  await page.waitForTimeout(1000);
  expect(await page.getByText("[Expired photo]").count()).toBe(0);
  await turn(true);
  await page.getByText("[Expired photo]").waitFor({ state: "attached" });
});
