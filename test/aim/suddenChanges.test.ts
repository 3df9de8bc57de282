/*
 * Changes the page under a hand that is about to press, then checks whom the press reached. The
 * change comes from elsewhere: a received message, a call that ends, a setting made through the
 * client, or a question that opens. A press right after it must go to what stood there before or
 * to nothing, while one made 700 ms later must work. Each test opens its own page and closes the
 * context at its end.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { idOf } from "../../simulator/world/people.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { Pointer } from "../support/Pointer.ts";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

/**
 * Place counts from zero, so 4 is the fifth row. The point doesn't follow rows that move, so a
 * test can press where something used to be.
 */
async function centerOf(page: Page, place: number) {
  const { x, y, width, height } = await restingBox(page.getByRole("option").nth(place));
  return { x: x + width / 2, y: y + height / 2 };
}

/**
 * The first row has to be there before the models are read. A name that no chat of the main list
 * has makes this throw, as find then gives undefined.
 */
async function openChat(page: Page, name: string): Promise<number> {
  await page.getByRole("option").first().waitFor();
  return page.evaluate((wanted) => {
    const { chats, chatDeepLinks } = program.models!.openAccounts.active;
    const { chatId, title } = chats.list("main").find((one) => one.title === wanted)!;
    chatDeepLinks.openChat({ chatId, title });
    return chatId;
  }, name);
}

/** Presses a button in the very moment in which it is there: a hand from outside the page may be late. */
const pressAtOnce = (page: Page, name: string) =>
  page.evaluate(async (wanted) => {
    // Looks once per frame and has no end of its own: without such a button, the test's time limit
    // ends it. The whole text counts, so "Mute" isn't found in "Unmute".
    for (;;) {
      const buttons = document.querySelectorAll("button");
      const button = [...buttons].find(({ textContent }) => textContent === wanted);
      if (button) {
        const press = { bubbles: true, composed: true, cancelable: true, detail: 1 };
        button.dispatchEvent(new PointerEvent("pointerdown", press));
        button.dispatchEvent(new MouseEvent("click", press));
        return;
      }
      // Gives the thread back to the page; without this the loop would block it and the button
      // could not come.
      await new Promise(requestAnimationFrame);
    }
  }, name);

it("a finger opens the chat that stood there as it set out", async () => {
  const viewport = { width: 360, height: 800 };
  const page = await openProgram({ isOpenWorld: true }, { viewport, hasTouch: true });
  const place = await centerOf(page, 4);
  await page.waitForTimeout(700);
  const title = await page.evaluate(async () => {
    const list = () => program.models!.openAccounts.active.chats.list("main");
    const chats = list();
    const text = { "@type": "formattedText" as const, text: "Now", entities: [] };
    // The eighth chat rises past the fifth and pushes it down. chats keeps the old order while
    // list() reads the new one, so the loop ends once another title is at index 4.
    program.receive(chats[7]!.title, { content: { "@type": "messageText", text } });
    while (list()[4]!.title === chats[4]!.title) await new Promise(requestAnimationFrame);
    // Until it is drawn.
    await new Promise(requestAnimationFrame);
    return chats[4]!.title;
  });
  const finger = await Pointer.press(page, "finger", place);
  await finger.release();
  const opened = page.locator("[data-presentation] h1").last();
  expect(await opened.textContent()).toContain(title);
  await page.context().close();
});

it("what a call uncovers by itself can be scrolled at once, and pressed once it can have been seen", async () => {
  const page = await openProgram();
  const place = await centerOf(page, 4);
  // A channel object doesn't hear its own messages, but others of the same name in the page do, so
  // a fresh one can reach the program.
  const callLine = (news: object) =>
    page.evaluate((data) => new BroadcastChannel("calls").postMessage({ id: "1", ...data }), news);
  const key = Buffer.alloc(256).toString("base64");
  await callLine({ what: "rings", userId: idOf("ana"), isVideo: false, versions: [], key });
  const accept = page.getByRole("button", { name: "Accept" });
  await accept.waitFor();
  await page.waitForTimeout(700);
  await callLine({ what: "over", reason: { "@type": "callDiscardReasonMissed" }, duration: 0 });
  await accept.waitFor({ state: "detached" });
  // The place was measured before the call, and a row is there again now. This click comes at once
  // and must open nothing, while the wheel must already work.
  await page.mouse.click(place.x, place.y);
  await page.mouse.wheel(0, 300);
  const top = async () => (await page.getByRole("option").nth(4).boundingBox())!.y;
  await expect.poll(top).toBeLessThan(place.y - 200);
  const opened = page.locator("[data-presentation]");
  expect(await opened.count()).toBe(0);
  await page.waitForTimeout(700);
  await page.mouse.click(place.x, place.y);
  await opened.waitFor();
  await page.context().close();
});

it("who presses what another device has done just before doesn't undo it", async () => {
  const page = await openProgram();
  const chat = await openChat(page, "Slow Kitchen");
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await button("Mute").waitFor();
  await page.waitForTimeout(700);
  // Not awaited: it has to be looking for the button while the setting is being changed.
  const pressed = pressAtOnce(page, "Unmute");
  await page.evaluate(async (chat_id) => {
    const { client } = program.models!;
    const { notification_settings } = await client.query({ "@type": "getChat", chat_id });
    const muted = { ...notification_settings, use_default_mute_for: false, mute_for: 1_000_000 };
    await client.query({
      "@type": "setChatNotificationSettings",
      chat_id,
      notification_settings: muted,
    });
  }, chat);
  await pressed;
  await page.waitForTimeout(700);
  // Still muted: had the press counted, the button would read Mute again.
  expect(await button("Unmute").count()).toBe(1);
  await button("Unmute").click();
  await button("Mute").waitFor();
  await page.context().close();
});

it("nobody pays with a press that was on its way when the question came", async () => {
  const page = await openProgram();
  await openChat(page, "Cocina de los jueves");
  await page.getByRole("textbox", { name: "Message" }).fill("Hola");
  // Starts before the real click, so it is already running when that click brings up the question.
  const pressed = pressAtOnce(page, "Send");
  await page.getByRole("button", { name: "Send", exact: true }).click();
  await pressed;
  await page.waitForTimeout(700);
  const question = page.getByRole("alertdialog");
  expect(await question.isVisible()).toBe(true);
  await question.getByRole("button", { name: "Send" }).click();
  await question.waitFor({ state: "detached" });
  await page.context().close();
});
