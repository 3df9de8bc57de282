import type { CDPSession, Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { restingBox } from "../support/restingBox.ts";
import type { Handles } from "./composerPage.tsx";

declare const handles: Handles;

let page: Page;
let input: CDPSession;

beforeAll(async () => {
  page = await openTestPage("test/composer/composer.html", {
    viewport: { width: 360, height: 640 },
    hasTouch: true,
  });
  input = await page.context().newCDPSession(page);
});

beforeEach(async () => {
  await page.evaluate(() => handles.vm.setEdit(undefined));
  await field().click();
  await press("Control+a", "Backspace");
});

const field = () => page.getByRole("textbox");
const draft = () => page.evaluate(() => handles.vm.writing.text);
const text = async () => (await draft()).text;
const lastMessage = () => page.locator("[data-message]").last().innerText();
const bold = (offset: number, length: number) => ({
  "@type": "textEntity",
  offset,
  length,
  type: { "@type": "textEntityTypeBold" },
});
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
/** Two bold lines as they come from a web page. */
const pasteBold = () =>
  page.evaluate(() => {
    const data = new DataTransfer();
    data.setData("text/plain", "ab\ncd");
    data.setData("text/html", "<style>p{}</style><p><b>ab</b><p><span style='font-weight: 700'>cd</span>");
    const event = new ClipboardEvent("paste", { clipboardData: data, bubbles: true, cancelable: true });
    document.activeElement!.dispatchEvent(event);
  });
const compose = (composed: string) =>
  input.send("Input.imeSetComposition", {
    text: composed,
    selectionStart: composed.length,
    selectionEnd: composed.length,
  });

describe("typing", () => {
  it("Enter sends and empties the field, Shift and Enter begin a line", async () => {
    await page.keyboard.type("Hello");
    await press("Shift+Enter");
    await page.keyboard.type("there");
    expect(await text()).toBe("Hello\nthere");
    await press("Enter");
    await expect.poll(lastMessage).toBe("Hello\nthere");
    expect(await text()).toBe("");
    await page.keyboard.type("  ");
    await press("Enter", "Control+z", "Control+z");
    expect(await text()).toBe("");
  });

  it("moves over emoji as a whole, deletes them so, and takes back", async () => {
    await page.keyboard.insertText("a👍🏽🧑🏽‍🚀");
    await press("ArrowLeft", "ArrowLeft");
    await page.keyboard.type("b");
    expect(await text()).toBe("ab👍🏽🧑🏽‍🚀");
    await press("End", "Backspace");
    expect(await text()).toBe("ab👍🏽");
    await press("ArrowLeft", "Delete");
    expect(await text()).toBe("ab");
    await page.waitForTimeout(600);
    await page.keyboard.type("c");
    await press("Control+z");
    expect(await text()).toBe("ab");
    await press("Control+Shift+Z");
    expect(await text()).toBe("abc");
  });

  it("goes the way of the text in a line from right to left", async () => {
    await page.keyboard.type("שלום");
    await press("ArrowRight");
    await page.keyboard.type("X");
    expect(await text()).toBe("שלוXם");
    await press("Enter");
    await expect.poll(lastMessage).toBe("שלוXם");
  });
});

describe("an input method", () => {
  it("composes in the middle of formatting; its Enter doesn't send", async () => {
    await pasteBold();
    await press("ArrowLeft");
    for (const composed of ["に", "にほ", "にほん", "日本"]) await compose(composed);
    await input.send("Input.dispatchKeyEvent", {
      type: "rawKeyDown",
      key: "Enter",
      windowsVirtualKeyCode: 229,
    });
    expect(await text()).toBe("ab\nc日本d");
    await input.send("Input.insertText", { text: "日本" });
    expect(await draft()).toEqual({ text: "ab\nc日本d", entities: [bold(0, 2), bold(3, 4)] });
    await page.waitForTimeout(100);
    await press("Control+z");
    expect(await text()).toBe("ab\ncd");
  });

  it("sends once when Enter comes twice, and not the draft that was put aside for an edit", async () => {
    await page.keyboard.type("Twice?");
    const count = () => page.evaluate(() => handles.account.sent("sendMessage").length);
    const before = await count();
    await Promise.all([press("Enter"), press("Enter")]);
    await page.keyboard.type("Unfinished");
    await page.evaluate(() => {
      const { vm } = handles;
      vm.setEdit(vm.messages.findLast((one) => one.isOutgoing && one.contentType === "messageText")!);
    });
    await page.keyboard.type("!");
    await Promise.all([press("Enter"), press("Enter")]);
    await page.waitForTimeout(100);
    expect(await text()).toBe("Unfinished");
    expect(await count()).toBe(before + 1);
  });

  it("sends no draft together with an edit whose message was deleted just before Enter", async () => {
    await page.keyboard.type("Unfinished");
    await page.evaluate(() => {
      const { vm } = handles;
      vm.setEdit(vm.messages.findLast((one) => one.isOutgoing && one.contentType === "messageText")!);
    });
    await page.keyboard.type("!");
    const count = () => page.evaluate(() => handles.account.sent("sendMessage").length);
    const before = await count();
    await page.evaluate(() => {
      const { vm } = handles;
      vm.writing.releaseEdits([vm.editing!.id]);
    });
    await press("Enter");
    await page.waitForTimeout(700);
    expect(await count()).toBe(before);
    expect(await text()).toContain("Unfinished");
    await press("Enter");
    await expect.poll(count).toBe(before + 1);
  });

  it("hands over what it holds when the send button is used, once", async () => {
    await page.keyboard.type("go ");
    await compose("한");
    await page.getByRole("button", { name: "Send" }).click();
    await expect.poll(lastMessage).toBe("go 한");
    await page.waitForTimeout(100);
    expect(await text()).toBe("");
    await page.keyboard.type("next");
    expect(await text()).toBe("next");
  });

  it("isn't disturbed by a draft that arrives meanwhile", async () => {
    await compose("に");
    await page.evaluate(() =>
      handles.vm.insertMention({ ...handles.vm.messages[0]!, senderId: 7, senderName: "Ana" }),
    );
    await compose("にほ");
    expect(await field().innerText()).toBe("にほ");
    await input.send("Input.insertText", { text: "日本" });
    await expect.poll(text).toBe("日本 @Ana ");
    expect(await field().innerText()).toBe("日本 @Ana ");
  });
});

it("cut and pasted text keeps its formatting and custom emoji; other programs get plain text", async () => {
  await page.evaluate(() => {
    const type = { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: 7n } as const;
    handles.vm.setEdit({
      ...handles.vm.messages.at(-1)!,
      isOutgoing: true,
      contentType: "messageText",
      sourceText: "one 🎈 two",
      sourceEntities: [
        { offset: 4, length: 2, type: type["@type"], customEmojiId: 7n },
        { offset: 4, length: 6, type: "textEntityTypeBold" },
      ],
    });
  });
  await expect.poll(() => field().innerText()).toContain("two");
  const before = await draft();
  await press("Control+a");
  const clipboard = await page.evaluate(() => {
    const data = new DataTransfer();
    const target = document.activeElement!;
    target.dispatchEvent(new ClipboardEvent("cut", { clipboardData: data, bubbles: true, cancelable: true }));
    const plain = data.getData("text/plain");
    const left = handles.vm.draftText;
    for (let time = 0; time < 2; time++)
      target.dispatchEvent(
        new ClipboardEvent("paste", { clipboardData: data, bubbles: true, cancelable: true }),
      );
    return { plain, left };
  });
  expect(clipboard).toEqual({ plain: "one 🎈 two", left: "" });
  const { text: doubled, entities } = await draft();
  expect(doubled).toBe("one 🎈 twoone 🎈 two");
  expect(entities).toHaveLength(before.entities.length * 2);
  expect(entities).toEqual(expect.arrayContaining([...before.entities]));
});

it.each([
  {
    what: "code, from its first blank on",
    plain: "    if (rain)\n      stay();",
    html: "<pre>    if (rain)\n      stay();</pre>",
    formats: ["Pre:     if (rain)\n      stay();"],
  },
  {
    what: "what stands beside a picture with words",
    plain: "Sun 🌞 at last",
    html: 'Sun <img alt="🌞" src="data:,"> <b>at</b> <a href="https://sun.example/">last</a>',
    formats: ["Bold: at", "TextUrl: last"],
  },
])("takes over from web pages: $what", async ({ plain, html, formats }) => {
  await press("Control+a", "Backspace");
  await page.evaluate(
    ([plain, html]) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData("text/plain", plain);
      clipboardData.setData("text/html", html);
      const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
      document.activeElement!.dispatchEvent(event);
    },
    [plain, html] as const,
  );
  const { text, entities } = await draft();
  const pieces = entities.map(
    ({ type, offset = 0, length = 0 }) =>
      `${type!["@type"].slice(14)}: ${text.slice(offset, offset + length)}`,
  );
  expect([text, ...pieces]).toEqual([plain, ...formats]);
  await press("Control+a", "Backspace");
});

it("says how much too long a text is, and sends it once it isn't", async () => {
  const send = page.getByRole("button", { name: "Send", exact: true });
  await page.keyboard.insertText("🎈".repeat(4098));
  await page.getByText("2 characters too many").waitFor();
  expect(await send.isDisabled()).toBe(true);
  await press("Enter");
  expect((await text()).length).toBe(4098 * 2);
  await press("Backspace", "Backspace");
  await expect.poll(() => send.isDisabled()).toBe(false);
  await press("Enter");
  await expect.poll(text).toBe("");
});

it("asks when a message is to be sent, and says that it is scheduled", async () => {
  await page.keyboard.type("Later");
  await page.getByRole("button", { name: "Send", exact: true }).click({ button: "right" });
  await page.getByRole("dialog").getByRole("button", { name: "Schedule" }).click();
  await expect.poll(() => page.getByRole("status").innerText()).toContain("Message scheduled");
  const sent = await page.evaluate(() => handles.account.sent("sendMessage").at(-1)!.options);
  const { send_date } = (sent as { scheduling_state: { send_date: number } }).scheduling_state;
  expect(send_date - Date.now() / 1000).toBeGreaterThan(200);
  expect(send_date % 60).toBe(0);
});

it.each(["finger", "mouse"] as const)("a %s that rests on Send chooses nothing yet", async (kind) => {
  const sent = () => page.evaluate(() => handles.account.sent("sendMessage").length);
  await page.keyboard.type("Later");
  const before = await sent();
  const box = await restingBox(page.getByRole("button", { name: "Send", exact: true }));
  const press = await Pointer.press(page, kind, { x: box.x + box.width / 2, y: box.y + box.height / 2 });
  await page.getByRole("dialog").waitFor();
  await restingBox(page.getByRole("dialog"));
  await press.release();
  await page.waitForTimeout(100);
  expect(await page.getByRole("dialog").count()).toBe(1);
  expect(await sent()).toBe(before);
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

it("a double click opens a question, and leaves it open", async () => {
  await page.keyboard.type("Later");
  await page.getByRole("button", { name: "Schedule" }).dblclick();
  await restingBox(page.getByRole("dialog"));
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

it("a wheel that is turned to a time in the past goes back to the one that is taken", async () => {
  await page.keyboard.type("Later");
  await page.getByRole("button", { name: "Send", exact: true }).click({ button: "right" });
  const hours = page.getByRole("dialog").getByRole("spinbutton").nth(1);
  const turned = () => hours.evaluate((wheel) => wheel.scrollTop / 36 - Number(wheel.ariaValueNow));
  await expect.poll(turned).toBe(0);
  await hours.evaluate((wheel) => {
    // In the first hour of a day there is none before.
    if (wheel.scrollTop === 0) return;
    const isOver = new Promise((resolve) => wheel.addEventListener("scrollend", resolve, { once: true }));
    wheel.scrollTop = 0;
    return isOver;
  });
  await expect.poll(turned).toBe(0);
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
});

it("a wheel that still turns gives what it shows to who taps elsewhere", async () => {
  await page.keyboard.type("Later");
  await page.getByRole("button", { name: "Send", exact: true }).click({ button: "right" });
  const days = page.getByRole("dialog").getByRole("spinbutton").first();
  const chosen = await days.evaluate((wheel) => {
    wheel.scrollTop = 3 * 36;
    document.body.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
    return wheel.ariaValueNow;
  });
  expect(chosen).toBe("3");
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
});

it("schedules nothing when the text was sent from another device meanwhile, nor the next message", async () => {
  await page.keyboard.type("Later");
  await page.getByRole("button", { name: "Send", exact: true }).click({ button: "right" });
  await page.getByRole("dialog").waitFor();
  const takeAway = () =>
    page.evaluate(async () => {
      const { account, vm } = handles;
      await account.client.query({ "@type": "setChatDraftMessage", chat_id: vm.chatId });
      return vm.draftText;
    });
  await expect.poll(takeAway).toBe("");
  await page.getByRole("dialog").getByRole("button", { name: "Schedule" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await field().click();
  await page.keyboard.type("Now");
  await press("Enter");
  await expect.poll(lastMessage).toBe("Now");
});

it("a refused text says why and leaves the field alone; an edit gives the draft back, and asks before it is lost", async () => {
  await page.evaluate(() => handles.account.refuse("sendMessage", "MESSAGE_TOO_LONG"));
  await page.keyboard.type("Too much");
  await press("Enter");
  await expect.poll(() => page.getByRole("status").innerText()).toContain("too long");
  expect(await text()).toBe("");
  await expect.poll(lastMessage).toContain("Too much");
  await page.keyboard.type("Draft");

  const own = await page.evaluate(() => {
    const message = handles.vm.messages.findLast(
      (one) => one.isOutgoing && one.contentType === "messageText" && !one.isFailed,
    )!;
    handles.vm.setEdit(message);
    return message.text;
  });
  await expect.poll(() => field().innerText()).toBe(own);
  await page.keyboard.type("!");
  const question = page.getByRole("alertdialog");
  await press("Escape");
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  expect(await text()).toBe(`${own}!`);
  await field().click();
  await press("Enter");
  await expect.poll(text).toBe("Draft");
  expect(await field().innerText()).toBe("Draft");
  const edited = await page.evaluate(() => handles.account.sent("editMessageText").at(-1));
  expect(edited).toMatchObject({ input_message_content: { text: { text: `${own}!` } } });
});
