import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { idOf } from "../../simulator/world/people.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { Pointer } from "../support/Pointer.ts";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

async function centerOf(page: Page, place: number) {
  const { x, y, width, height } = await restingBox(page.getByRole("option").nth(place));
  return { x: x + width / 2, y: y + height / 2 };
}

it("a finger opens the chat that stood there as it set out", async () => {
  const viewport = { width: 360, height: 800 };
  const page = await openProgram({ isOpenWorld: true }, { viewport, hasTouch: true });
  const place = await centerOf(page, 4);
  await page.waitForTimeout(700);
  const title = await page.evaluate(async () => {
    const list = () => program.models!.openAccounts.active.chats.list("main");
    const chats = list();
    const text = { "@type": "formattedText" as const, text: "Now", entities: [] };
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
  const callLine = (news: object) =>
    page.evaluate((data) => new BroadcastChannel("calls").postMessage({ id: "1", ...data }), news);
  const key = Buffer.alloc(256).toString("base64");
  await callLine({ what: "rings", userId: idOf("ana"), isVideo: false, versions: [], key });
  const accept = page.getByRole("button", { name: "Accept" });
  await accept.waitFor();
  await page.waitForTimeout(700);
  await callLine({ what: "over", reason: { "@type": "callDiscardReasonMissed" }, duration: 0 });
  await accept.waitFor({ state: "detached" });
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
  await page.getByRole("option").first().waitFor();
  const chat = await page.evaluate(() => {
    const { chats, chatDeepLinks } = program.models!.openAccounts.active;
    const { chatId, title } = chats.list("main").find((one) => one.title === "Slow Kitchen")!;
    chatDeepLinks.openChat({ chatId, title });
    return chatId;
  });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const { x, y } = await restingBox(button("Mute"));
  await page.waitForTimeout(700);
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
  await button("Unmute").waitFor();
  await page.mouse.click(x + 9, y + 9);
  await page.waitForTimeout(700);
  expect(await button("Unmute").count()).toBe(1);
  await page.mouse.click(x + 9, y + 9);
  await button("Mute").waitFor();
  await page.context().close();
});
