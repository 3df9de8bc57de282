import type { CDPSession, Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { pasteTexts } from "../support/pasteTexts.ts";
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
const paste = (types: Record<string, string>) => page.evaluate(pasteTexts, types);
/** Two bold lines as they come from a web page. */
const pasteBold = () =>
  paste({
    "text/plain": "ab\ncd",
    "text/html": "<style>p{}</style><p><b>ab</b><p><span style='font-weight: 700'>cd</span>",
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

  it.each([0, 1000])("sends no edit as a new message, %d ms after its own was deleted", async (ms) => {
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
    await page.waitForTimeout(ms);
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
    shown: ["    if (rain)\n      stay();", "Pre:     if (rain)\n      stay();"],
  },
  {
    what: "what stands beside a picture with words",
    plain: "Sun 🌞 at last",
    html: 'Sun <img alt="🌞" src="data:,"> <b>at</b> <a href="https://sun.example/">last</a>',
    shown: ["Sun 🌞 at last", "Bold: at", "TextUrl: last"],
  },
  {
    what: "links as they were written, not into this program",
    plain: "one two https://sun.example/",
    html: `<a href="#note">one</a> <a href="https://sun.example/"><u><code>two</code></u></a>
      <a href="https://sun.example/">https://sun.example/</a>`,
    shown: ["one two https://sun.example/", "TextUrl: two"],
  },
  {
    what: "lists of browsers, which leave out the marks",
    plain: "Buy\n\nmilk\neggs\nbrown\nwash",
    html: "<p>Buy</p><ul><li>milk</li><li><b>eggs</b><ul><li>brown</li></ul></li></ul><ol start=3><li>wash</li></ol>",
    shown: ["Buy\n\n• milk\n• eggs\n    • brown\n3. wash", "Bold: eggs"],
  },
  {
    what: "lists and lines of offices",
    plain: "\ufeffPlan\r\n\uf0b7\tTea\u00a0for two\r\n\uf0b7\tCa\u00adke\r\n",
    html: `<!--[if gte mso 9]><xml>no</xml><![endif]--><h1>Plan<o:p></o:p></h1>
      <p><span style="mso-list:Ignore">·<span>&nbsp;&nbsp;</span></span>Tea&nbsp;for <b>two</b></p>
      <p><span style="mso-list:Ignore">·</span>Ca&shy;ke</p>`,
    shown: ["Plan\n•    Tea for two\n•    Cake", "Bold: Plan", "Bold: two"],
  },
  {
    what: "cells of a table",
    plain: "Tea\t2.50\r\n",
    html: "<table><tr><td>Tea</td><td><b style='font-weight: normal'>2.50</b></td></tr></table>",
    shown: ["Tea    2.50"],
  },
  {
    what: "small print, and mails whose frames have no size",
    plain: "Read the small print",
    html: `<div style="font-size: 0px"><p style="font-size: 13px">Read
      <small style="font-size: 0.8em">the <b>small</b></small> print</p></div>`,
    shown: ["Read the small print", "Bold: small"],
  },
  {
    what: "what comes only as a page",
    plain: "",
    html: `<style>p{}</style><div>one <i>two</i></div><div><br></div><div>  three<br></div>
      <p hidden>never</p><img src="https://sun.example/" width="1" alt="read"><ul><li><p>four</p></li></ul>`,
    shown: ["one two\n\nthree\n\n• four", "Italic: two"],
  },
])("takes over from other programs: $what", async ({ plain, html, shown }) => {
  await page.keyboard.type("x");
  await paste({ "text/plain": plain, "text/html": html });
  const { text, entities } = await draft();
  const pieces = entities.map(
    ({ type, offset = 0, length = 0 }) =>
      `${type!["@type"].slice(14)}: ${text.slice(offset, offset + length)}`,
  );
  expect([text, ...pieces]).toEqual([`x${shown[0]}`, ...shown.slice(1)]);
  await press("Control+z");
  expect(await draft()).toEqual({ text: "x", entities: [] });
});

it("takes back what was pasted without what was typed before and after", async () => {
  await page.keyboard.type("a");
  await paste({ "text/plain": "\tb\u2028c" });
  await page.keyboard.type("d");
  expect(await text()).toBe("a    b\ncd");
  await press("Control+z", "Control+z");
  expect(await text()).toBe("a");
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
  await page.getByRole("dialog").waitFor({ state: "detached" });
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
