/*
 * Checks what happens when an answer, a file or a click comes after the user has moved on: to
 * another chat, to another layout or into a call. Where a request has to be late, `holdBack` stops
 * it inside the page, the test waits for `gate.isWaitedFor`, moves on and then opens the gate. The
 * tests share one page and run in order, so several end by clearing a field, closing a dialog or
 * restoring the viewport for those that follow.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

/**
 * Both exist only in the browser's page, so they can be used just inside functions that are handed
 * to `evaluate` or `waitForFunction`.
 */
declare const program: Program;
declare const gate: { open: () => void; isWaitedFor: boolean };

let page: Page;
beforeAll(async () => {
  page = await openProgram({ simulator: { history: 100 } });
});
// `page` is still undefined here if opening the program failed.
afterAll(() => page?.context().close());

const button = (name: string) => page.getByRole("button", { name, exact: true });

/** As a tapped notification does. */
async function goTo(title: string): Promise<void> {
  // This function runs in the page and can't see the test's variables, hence the title as an
  // argument. The heading awaited afterwards shows that the chat is open, not that its messages
  // are there.
  await page.evaluate(async (query) => {
    const { openAccounts, client } = program.models!;
    const { chat_ids } = await client.query({ "@type": "searchChats", query, limit: 1 });
    openAccounts.active!.chatDeepLinks.openChat({ chatId: chat_ids[0]!, title: query });
  }, title);
  await page.getByRole("heading", { name: title }).first().waitFor();
}

/** Such requests wait until the gate is opened. */
const holdBack = (name: string) =>
  page.evaluate((held) => {
    const { td } = program.models!.openAccounts.active!;
    const { query } = td;
    // A second call wraps the wrapper of the first. The older promise is resolved once its gate
    // was opened, so that layer lets requests through and only the newest gate holds them.
    const opening = new Promise<void>((open) =>
      Object.assign(window, { gate: { open, isWaitedFor: false } }),
    );
    td.query = async function (this: typeof td, request) {
      if (request["@type"] === held) {
        // Set before the wait, so that a test knows the request was really made before it moves
        // on.
        gate.isWaitedFor = true;
        await opening;
      }
      // `query` was taken off its object, so `this` has to be handed on.
      return query.call(this, request);
    } as typeof td.query;
  }, name);

it.each(["Forward", "Delete"])(
  "what opens late after “%s” doesn't follow the user into another chat",
  async (name) => {
    await goTo("Canal Street 14");
    const message = page.locator("[data-bubble-row]:not([data-covered] *) [class*=content]").last();
    // A menu closes when what lies below it is scrolled.
    await message.scrollIntoViewIfNeeded();
    await page.waitForTimeout(100);
    await message.click({ button: "right" });
    const action = page.getByRole("menuitem", { name, exact: true });
    await action.waitFor();
    // Held only now, so that whatever the menu asked for while it opened was answered.
    await holdBack("getMessageProperties");
    await action.click();
    await page.waitForFunction(() => gate.isWaitedFor);
    await goTo("Ana Ferreira");
    await page.evaluate(() => gate.open());
    // Nothing signals that a dialog did not open, so one gets time to appear before the count.
    await page.waitForTimeout(500);
    expect(await page.locator("[data-modal]").count()).toBe(0);
    expect(await page.getByRole("heading", { name: "Forward to" }).count()).toBe(0);
  },
);

it("a link that opens late doesn't take who writes by then into another chat", async () => {
  await goTo("Ana Ferreira");
  const field = page.getByRole("textbox", { name: "Message…" }).last();
  await field.click();
  await page.keyboard.type("https://t.me/slowhikers");
  await page.keyboard.press("Enter");
  await holdBack("searchPublicChat");
  await page.locator("[data-bubble-row]").getByText("t.me/slowhikers").first().click();
  await page.waitForFunction(() => gate.isWaitedFor);
  await field.click();
  // The words are written in two halves around the late answer. If the chat changed or the field
  // lost the focus, "Ana" would be missing from it.
  await page.keyboard.type("For ");
  await page.evaluate(() => gate.open());
  await page.waitForTimeout(500);
  await page.keyboard.type("Ana");
  expect(await field.innerText()).toBe("For Ana");
  await page.getByRole("heading", { name: "Ana Ferreira" }).waitFor();
  // Empties the field, so that no draft is left in this chat of the shared page.
  await page.keyboard.press("Control+A");
  await page.keyboard.press("Delete");
});

it("who writes before the chat's messages are there sees what they wrote, and not the first unread one", async () => {
  // Held before the chat is opened, so that its heading and field are there while its history
  // isn't.
  await holdBack("getChatHistory");
  await goTo("Slow Hikers");
  await page.waitForFunction(() => gate.isWaitedFor);
  await page.getByRole("textbox", { name: "Message…" }).last().click();
  await page.keyboard.type("On my way");
  await page.keyboard.press("Enter");
  await page.evaluate(() => gate.open());
  await page.locator("[data-bubble-row]").first().waitFor();
  await page.waitForTimeout(500);
  const own = page.locator("[data-bubble-row]").filter({ hasText: "On my way" });
  expect(await own.isVisible()).toBe(true);
});

it("a message is scheduled, though its field is another one in the layout of the turned screen", async () => {
  await goTo("Canal Street 14");
  // A locator is looked up anew at each use, so after the resize this one finds the field of the
  // wide layout.
  const field = page.locator("[contenteditable=true]").last();
  await field.click();
  await page.keyboard.type("Later");
  await button("Schedule message").click();
  const schedule = page.getByRole("dialog").getByRole("button", { name: "Schedule" });
  await schedule.waitFor();
  const phone = page.viewportSize()!;
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByRole("main").waitFor();
  await schedule.click();
  await page.getByText("Message scheduled").waitFor();
  expect((await field.innerText()).trim()).toBe("");
  await page.setViewportSize(phone);
});

it("a comment's photo that can't be compressed goes out as it is only when its writer says so", async () => {
  await goTo("Community Garden");
  await button("All topics").click();
  await button("0 comments").first().click();
  await button("Be kind").click();
  // The wait starts before the click, or the chooser's event could be missed.
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button("Photo/video").click()]);
  // `latin1` writes each `\xff` as one byte, where UTF-8 would make two. The bytes begin as a JPEG
  // does, but no picture follows.
  const buffer = Buffer.from("\xff\xd8\xff, and no picture", "latin1");
  await chooser.setFiles({ name: "old.jpg", mimeType: "image/jpeg", buffer });
  await button("Remove: old.jpg").waitFor();
  await button("Post").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Send as file" }).click();
  await page.getByRole("article").filter({ hasText: "old.jpg" }).waitFor();
  await goTo("Canal Street 14");
});

// Has to stay behind the test with the photo, which needs a post without comments in this same
// chat: here the newest messages are deleted, up to 100 of them.
it("a comment on a post that was deleted meanwhile doesn't become a post", async () => {
  await goTo("Community Garden");
  await button("All topics").click();
  const post = page
    .getByRole("article")
    .filter({ has: button("0 comments") })
    .first();
  await post.getByRole("button", { name: "0 comments" }).click();
  await button("Be kind").click();
  const comment = page.getByRole("dialog").getByRole("textbox").last();
  await comment.click();
  await page.keyboard.type("Well said");
  const sent = await page.evaluate(async () => {
    const { client } = program.models!;
    const { chat_ids } = await client.query({ "@type": "searchChats", query: "Community Garden", limit: 1 });
    const chat_id = chat_ids[0]!;
    const recent = { chat_id, from_message_id: 0, offset: 0, limit: 100 };
    const { messages } = await client.query({ "@type": "getChatHistory", ...recent });
    const message_ids = messages.flatMap((message) => message?.id ?? []);
    await client.query({ "@type": "deleteMessages", chat_id, message_ids, revoke: true });
    return message_ids.length;
  });
  // If nothing had been deleted, the case would not have been set up at all.
  expect(sent).toBeGreaterThan(0);
  await page.getByRole("dialog").last().getByRole("button", { name: "Post" }).click();
  await page.getByText("The message was deleted").waitFor();
  expect(await comment.innerText()).toBe("Well said");
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await comment.waitFor({ state: "detached" });
});

it("Escape doesn't reach what opens below a call", async () => {
  await goTo("Canal Street 14");
  // Not awaited yet: the file is chosen only after the call has begun to ring, so that its sheet
  // opens below the call.
  const chooser = page.waitForEvent("filechooser");
  await button("Image").last().click();
  // A channel object doesn't receive its own messages, but others of the same name do, even in the
  // same page. The `id` is the same each time, so "over" ends the call that "rings" began.
  const call = (what: string, more: object) =>
    page.evaluate((news) => new BroadcastChannel("calls").postMessage(news), { id: "1", what, ...more });
  const userId = await page.evaluate(async () => {
    const { user_ids } = await program.models!.client.query({ "@type": "getContacts" });
    return user_ids[0]!;
  });
  const key = Buffer.alloc(256).toString("base64");
  await call("rings", { userId, isVideo: false, versions: [], key });
  await button("Decline").waitFor();
  await (await chooser).setFiles([{ name: "note.txt", mimeType: "text/plain", buffer: Buffer.from("Milk") }]);
  const sheet = page.locator("[data-modal] textarea");
  await sheet.waitFor();
  await page.keyboard.press("Escape");
  await call("over", { reason: { "@type": "callDiscardReasonMissed" }, duration: 0 });
  await button("Decline").waitFor({ state: "detached" });
  // The sheet gets time to close, in case the Escape pressed during the call did reach it.
  await page.waitForTimeout(300);
  expect(await sheet.count()).toBe(1);
});
