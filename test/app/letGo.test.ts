/*
 * Checks that a step which needs Telegram's answer lets its user go while the network is off, and
 * still goes out once it is on again. One browser page is opened before the tests and serves them
 * in turn, so what a test changes in the account or the program stays for those after it. In the
 * table, `fillIn` prepares a step with the line up and gives the element that must disappear,
 * `finish` presses the last button with the line down, and `isDone` asks for the result after the
 * line is back. The tests below the table replace slow parts of the program by promises that never
 * settle, to see what the user can do meanwhile.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

/**
 * Exists in the browser's page, not here. Callbacks given to `page.evaluate` run there too, so
 * they can use it but can't see this file's own variables, which have to be passed as arguments.
 */
declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { history: 100, isPremium: true } });
  // `open` looks a chat up in the main list, so that list has to be loaded before the first test.
  await chat("Community Garden").waitFor();
});

afterEach(() => page.evaluate(() => program.closePages()));

const chat = (title: string) => page.getByRole("option").filter({ hasText: title }).first();
/**
 * `exact` counts for a string and is ignored for a pattern. The last match is taken because a page
 * opened later can have a button of the same name as one below it.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last();
/**
 * A modal covered by another can be in the document with `aria-hidden`, and is passed over. The
 * search is made anew at each use, so the same call can find another sheet later.
 */
const sheet = () => page.locator("[data-modal]:not([aria-hidden])").last();

/** Opens a page about a chat. */
const open = (name: "addMembers" | "chat" | "chatFolders" | "topicChat", title: string) =>
  page.evaluate(
    ([pageName, wanted]) => {
      const { chats } = program.models!.openAccounts.active;
      // The title has to match in full and be in the main list; otherwise destructuring the
      // missing summary throws, and the test fails here.
      const summary = chats.list("main").find((one) => one.title === wanted)!;
      const { chatId } = summary;
      const topicId = pageName === "topicChat" ? 3 : undefined;
      // One object serves four kinds of pages, each with its own input type, hence the cast.
      program.open(pageName, { chat: summary, chatId, title: wanted, topicId } as never);
    },
    [name, title] as const,
  );

const setLine = (type: "networkTypeNone" | "networkTypeWiFi") =>
  page.evaluate(async (name) => {
    await program.models!.client.query({ "@type": "setNetworkType", type: { "@type": name } });
  }, type);

/** How many messages of all chats Telegram finds. */
const count = (query: string) =>
  page.evaluate(async (text) => {
    // With a limit of 9, a text that was sent twice would give 2, so comparing with 1 also shows
    // that nothing went out double.
    const request = { "@type": "searchMessages", query: text, limit: 9 } as const;
    return (await program.models!.client.query(request)).messages.length;
  }, query);

interface Case {
  readonly what: string;
  /** Gives what must let go of its user. */
  readonly fillIn: () => Promise<Locator>;
  /**
   * Runs while the line is down, so it may press something but can't wait for an answer.
   */
  readonly finish: () => Promise<void>;
  /** Whether Telegram has it. */
  readonly isDone: () => Promise<boolean>;
}

it.each<Case>([
  {
    what: "the new text of a post",
    // The post is sent with the line up, as there must be something to edit. Only the edit happens
    // without a line: "Free tomatoes" is there before, and "Free marrows" can be found once the
    // edit has arrived.
    async fillIn() {
      await open("topicChat", "Community Garden");
      await button(/^Write a post/).click();
      await sheet().getByRole("textbox").fill("Free tomatoes");
      await button("Post").click();
      const post = page.getByRole("article").filter({ hasText: "Free tomatoes" });
      await post.getByRole("button", { name: "More" }).click();
      await page.getByRole("menuitem", { name: "Edit" }).click();
      await sheet().getByRole("textbox").fill("Free marrows");
      return sheet().getByRole("textbox");
    },
    finish: () => button("Edit").click(),
    isDone: async () => (await count("Free marrows")) === 1,
  },
  {
    what: "a post for a channel",
    async fillIn() {
      await page.evaluate(() => program.open("newPost", {}));
      await page.getByRole("textbox").last().fill("Free lemons");
      return page.getByRole("heading", { name: "New post" });
    },
    finish: () => button("Post").click(),
    isDone: async () => (await count("Free lemons")) === 1,
  },
  {
    what: "a folder",
    async fillIn() {
      await open("chatFolders", "Canal Street 14");
      await button("New folder").click();
      await sheet().getByRole("textbox").fill("Home");
      return sheet().getByRole("textbox");
    },
    finish: () => button("Create").click(),
    isDone: () =>
      page.evaluate(() =>
        program.models!.openAccounts.active.chats.filters.some(({ title }) => title === "Home"),
      ),
  },
  {
    what: "a status",
    // A status is set through the client first. Without it `emoji_status` would be undefined from
    // the start, and `isDone` would be true though "Clear" did nothing.
    async fillIn() {
      await page.evaluate(async () => {
        const { client } = program.models!;
        const { custom_emoji_ids } = await client.query({ "@type": "getDefaultEmojiStatuses" });
        const type = {
          "@type": "emojiStatusTypeCustomEmoji",
          custom_emoji_id: custom_emoji_ids[0]!,
        } as const;
        await client.query({ "@type": "setEmojiStatus", emoji_status: { "@type": "emojiStatus", type } });
      });
      await button("Set status").click();
      return page.getByRole("heading", { name: "Set status" });
    },
    finish: () => button("Clear").click(),
    isDone: () =>
      page.evaluate(
        async () => (await program.models!.client.query({ "@type": "getMe" })).emoji_status === undefined,
      ),
  },
  {
    what: "somebody for a group",
    async fillIn() {
      await open("addMembers", "Canal Street 14");
      await page.getByRole("searchbox").last().fill("Clara Hoffmann");
      // Playwright refuses to click when several elements match, so this also needs the search to
      // have left a single option.
      await page.getByRole("listbox", { name: "Invite Members" }).getByRole("option").click();
      return page.getByRole("heading", { name: "Invite Members" });
    },
    // The number is part of the name, so the button is found only if exactly one person was
    // chosen.
    finish: () => button("Done (1)").click(),
    isDone: () =>
      page.evaluate(async () => {
        const { chats, td } = program.models!.openAccounts.active;
        const { chatId: chat_id } = chats.list("main").find(({ title }) => title === "Canal Street 14")!;
        const request = { "@type": "searchChatMembers", chat_id, query: "Clara", limit: 9 } as const;
        return (await td.query(request)).total_count === 1;
      }),
  },
  {
    what: "the end of somebody's messages",
    async fillIn() {
      await open("chat", "Oscar Nyström");
      // Matches a part of the class name, whatever stands around it.
      await page.locator("[class*=incoming] [class*=content]").last().click({
        button: "right",
      });
      await page.getByRole("menuitem", { name: "Delete" }).click();
      await page.getByRole("checkbox", { name: /^Block/ }).click();
      return page.getByRole("alertdialog");
    },
    finish: () => page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click(),
    // Looks at the block list, not at the deleted messages: the checkbox is what leaves a trace
    // that can be asked for.
    isDone: () =>
      page.evaluate(async () => {
        const request = { "@type": "getBlockedMessageSenders", offset: 0, limit: 9 } as const;
        const { senders } = await program.models!.client.query({
          ...request,
          block_list: { "@type": "blockListMain" },
        });
        const { people } = program.models!.openAccounts.active;
        // A blocked sender may also be a chat, which has no `user_id`.
        return senders.some((one) => "user_id" in one && people.nameOf(one.user_id) === "Oscar Nyström");
      }),
  },
])("$what holds nobody until the line is back, and goes out then", async ({ fillIn, finish, isDone }) => {
  const held = await fillIn();
  // Has to be seen first, since waiting for "hidden" also succeeds for something that never
  // appeared.
  await held.waitFor();
  await setLine("networkTypeNone");
  await finish();
  // The line is still down here, so an answer can't be what closes it.
  await held.waitFor({ state: "hidden", timeout: 10_000 });
  await setLine("networkTypeWiFi");
  // What was held back goes out some time after the line returns, so the question is repeated
  // until the answer is true.
  await expect.poll(isDone).toBe(true);
});

it("who gives up a report before the line is back isn't asked for its reason later", async () => {
  await open("chat", "Slow Hikers");
  await page.locator("[class*=incoming] [class*=content]").last().click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await page.getByRole("checkbox", { name: "Report spam" }).click();
  // Cut before the dialog is confirmed, so that the report is still without an answer when Escape
  // is pressed.
  await setLine("networkTypeNone");
  await page.getByRole("alertdialog").getByRole("button").last().click();
  await page.keyboard.press("Escape");
  await sheet().waitFor({ state: "detached" });
  await setLine("networkTypeWiFi");
  // Telegram answers this after the report.
  await count("anything");
  // Gives a sheet that would wrongly open the time to do so, as `count()` below doesn't wait.
  await page.waitForTimeout(300);
  expect(await sheet().count()).toBe(0);
});

it("a poll doesn't hold its user until pictures before it are ready, and stands behind them", async () => {
  // For chats that weren't opened yet.
  await page.evaluate(() => {
    // Pictures stay unready for good, so whatever goes on below does so without them. The chat
    // used here isn't opened by the tests above.
    Object.assign(program.models!.openAccounts.active, { prepareLocalMedia: () => new Promise(() => {}) });
  });
  await open("chat", "Lindqvists");
  // Puts the focus in the field, because the paste below is sent to the active element.
  await page.locator("[contenteditable=true]").last().click();
  await page.evaluate(async () => {
    // Draws a real picture of 40 by 30 pixels, so that the pasted file can be decoded as a PNG.
    const canvas = new OffscreenCanvas(40, 30);
    canvas.getContext("2d")!.fillRect(0, 0, 40, 30);
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([await canvas.convertToBlob()], "tile.png", { type: "image/png" }));
    const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
    document.activeElement!.dispatchEvent(event);
  });
  await button("Send").click();
  await button("More").click();
  await button("Poll").click();
  // Each name serves twice, as the label that finds the field and as the text put into it.
  for (const name of ["Enter a question", "Option 1", "Option 2"])
    await page.getByRole("textbox", { name }).fill(name);
  await button("Send").click();
  await page.getByText("Sending…").waitFor();
  // The form has to go although the picture sent before it is still being prepared.
  await page.getByRole("heading", { name: "Create poll" }).waitFor({ state: "detached" });
  // It stands behind them.
  await page.getByText("Enter a question").waitFor();
});

it("a large file for a post shows how far it is, and holds nobody until it is there", async () => {
  await open("topicChat", "Community Garden");
  await button(/^Write a post/).click();
  await page.evaluate(() => {
    // Reports a quarter done and then stays there, so the progress dialog can't close by itself.
    program.models!.platform.files.takeIn = (_, __, { onProgress } = {}) => {
      onProgress?.(0.25);
      return new Promise(() => {});
    };
  });
  // Listening starts before the click, and isn't awaited yet, or the event could pass unnoticed.
  const chooser = page.waitForEvent("filechooser");
  await button("Photo/video").click();
  await (await chooser).setFiles({ name: "film.mp4", mimeType: "video/mp4", buffer: Buffer.alloc(100) });
  await sheet().getByRole("listitem").first().waitFor();
  await button("Post").click();
  await page.getByRole("dialog", { name: "Processing..." }).getByRole("progressbar").waitFor();
  // The first Escape leaves the progress dialog, the second the post itself, which then asks
  // whether to discard it.
  await page.keyboard.press("Escape");
  await page.getByRole("dialog", { name: "Processing..." }).waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await sheet().waitFor({ state: "detached" });
});
