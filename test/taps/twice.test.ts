import type { Locator, Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { idOf } from "../../simulator/world/people.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { afterReading } from "../support/afterReading.ts";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;
declare const heard: string[];

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("option").first().waitFor();
  await page.evaluate(() => {
    Object.assign(window, { heard: [] });
    new BroadcastChannel("calls").onmessage = ({ data }) => heard.push(data.what);
  });
});
beforeEach(() => page.evaluate(() => program.closePages()));

const button = (name: string) => page.getByRole("button", { name, exact: true });

type Press = (thing: Locator, afterFirst?: () => Promise<void>) => Promise<void>;

function clicks(gap: number, isSecondHeld = false, clickCount = 2): Press {
  return async (thing, afterFirst) => {
    const { x, y, width, height } = await restingBox(thing);
    await page.mouse.move(x + width / 2, y + height / 2);
    await page.mouse.down({ clickCount: 1 });
    await page.mouse.up({ clickCount: 1 });
    await Promise.all([page.waitForTimeout(gap), isSecondHeld || afterFirst?.()]);
    await page.mouse.down({ clickCount });
    if (isSecondHeld) await afterFirst?.();
    await page.mouse.up({ clickCount });
  };
}

function keys(key: string, gap: number, isHeld = false): Press {
  return async (thing, afterFirst) => {
    await thing.focus();
    await page.keyboard.press("Shift");
    await page.keyboard.down(key);
    if (!isHeld) await page.keyboard.up(key);
    await Promise.all([page.waitForTimeout(gap), afterFirst?.()]);
    for (let times = 0; times < (isHeld ? 10 : 1); times++) await page.keyboard.down(key);
    await page.keyboard.up(key);
  };
}

/** How people press twice what they mean once. */
const ways: readonly (readonly [string, Press])[] = [
  ["a double click", clicks(150)],
  ["a slow double click", clicks(400)],
  ["a double click that something happens under", clicks(150, true)],
  ["Enter, pressed twice", keys("Enter", 300)],
  ["Enter, held down", keys("Enter", 500, true)],
  ["the space bar, pressed twice", keys(" ", 200)],
];

interface Case {
  readonly what: string;
  /** Gives what is pressed. */
  readonly open: () => Promise<Locator>;
  /** Happens between the two. */
  readonly meanwhile?: () => Promise<void>;
  /** What came of it, once it had the time. */
  readonly result: () => Promise<unknown>;
  readonly expected: unknown;
}

const bot = { chatId: 5_900_000_001, title: "Tram Bot" };

/** The bot's last message has this button from now on. */
async function showBotButton(text: string, data = text): Promise<void> {
  await page.evaluate(
    async ([chat_id, text, data]) => {
      const { last_message } = await program.models!.client.query({ "@type": "getChat", chat_id });
      const type = { "@type": "inlineKeyboardButtonTypeCallback", data: btoa(data) };
      const button = {
        "@type": "inlineKeyboardButton",
        text,
        style: { "@type": "buttonStyleDefault" },
        type,
      };
      program.tell({
        "@type": "updateMessageEdited",
        chat_id,
        message_id: last_message!.id,
        edit_date: 1,
        reply_markup: { "@type": "replyMarkupInlineKeyboard", rows: [[button]] },
      });
    },
    [bot.chatId, text, data] as const,
  );
  await button(text).waitFor();
}

async function openBotButton(text: string, data?: string): Promise<Locator> {
  await page.evaluate((chat) => program.open("chat", chat), bot);
  // What isn't loaded yet can't be edited.
  await page.locator("[data-bubble-row]").last().waitFor();
  await showBotButton(text, data);
  await afterReading(page);
  return button(text);
}

const cases: readonly Case[] = [
  {
    what: "calls off one message that was to be sent later",
    open: async () => {
      await page.evaluate(async (chat_id) => {
        const { client } = program.models!;
        const { messages } = await client.query({ "@type": "getChatScheduledMessages", chat_id });
        const message_ids = messages.map((message) => message!.id);
        await client.query({ "@type": "deleteMessages", chat_id, message_ids, revoke: true });
        const send_date = Math.floor(Date.now() / 1000) + 86_400;
        for (const text of ["Milk", "Bread", "Soap"])
          await client.query({
            "@type": "sendMessage",
            chat_id,
            options: {
              "@type": "messageSendOptions",
              scheduling_state: { "@type": "messageSchedulingStateSendAtDate", send_date },
            },
            input_message_content: {
              "@type": "inputMessageText",
              text: { "@type": "formattedText", text },
            },
          });
        program.open("scheduledMessages", { chatId: chat_id });
      }, idOf("karin"));
      await expect.poll(() => button("Cancel").count()).toBe(3);
      await button("Cancel").first().click();
      return button("Delete");
    },
    result: () =>
      page.evaluate(async (chat_id) => {
        const request = { "@type": "getChatScheduledMessages", chat_id } as const;
        return (await program.models!.client.query(request)).messages.length;
      }, idOf("karin")),
    expected: 2,
  },
  {
    what: "unblocks one person",
    open: async () => {
      blocked = await countBlocked();
      await page.evaluate(() => program.open("blockedUsers", {}));
      return button("Unblock").first();
    },
    result: async () => blocked - (await countBlocked()),
    expected: 1,
  },
  {
    what: "presses a bot's button, and not the one that comes in its place",
    open: () => openBotButton("Delete"),
    meanwhile: () => showBotButton("Yes, delete it"),
    result: () => page.getByText("Noted: ").allInnerTexts(),
    expected: ["Noted: Delete"],
  },
  {
    what: "switches a bot's switch, and not back",
    open: () => openBotButton("Off", "news"),
    meanwhile: () => showBotButton("On", "news"),
    result: () => page.getByText("Noted: ").allInnerTexts(),
    expected: ["Noted: news"],
  },
  {
    what: "takes a call, and doesn't end it",
    open: async () => {
      await page.evaluate((userId) => {
        heard.splice(0);
        const key = btoa("k".repeat(256));
        const call = { id: `${Math.random()}`, what: "rings", userId, isVideo: false, versions: [], key };
        new BroadcastChannel("calls").postMessage(call);
      }, idOf("ana"));
      const accept = button("Accept");
      await accept.waitFor();
      // Until it can have been seen.
      await afterReading(page);
      return accept;
    },
    result: async () => {
      const news = await page.evaluate(() => heard.splice(0));
      await page.evaluate(() => program.models!.calls.end());
      return news;
    },
    expected: ["rings", "heard", "taken"],
  },
  {
    what: "joins a group, and stays",
    open: async () => {
      await page.evaluate(async () => {
        const { client } = program.models!;
        const chat = await client.query({ "@type": "searchPublicChat", username: "tramspotters" });
        await client.query({ "@type": "leaveChat", chat_id: chat.id }).catch(() => {});
        program.open("chat", { chatId: chat.id, title: chat.title });
      });
      return button("Join group");
    },
    result: () => page.getByRole("textbox", { name: "Message" }).count(),
    expected: 1,
  },
  {
    what: "makes one group",
    open: async () => {
      groups = await countGroups();
      await page.evaluate((userIds) => program.open("nameGroup", { userIds }), [idOf("ana"), idOf("ben")]);
      await page.getByRole("textbox").first().fill("Twice");
      return button("Done");
    },
    result: async () => (await countGroups()) - groups,
    expected: 1,
  },
];

let blocked = 0;
let groups = 0;

const countBlocked = () =>
  page.evaluate(async () => {
    const block_list = { "@type": "blockListMain" } as const;
    const request = { "@type": "getBlockedMessageSenders", block_list, offset: 0, limit: 1 } as const;
    return (await program.models!.client.query(request)).total_count;
  });

const countGroups = () =>
  page.evaluate(
    () =>
      program.models!.openAccounts.active.chats.list("main").filter(({ title }) => title === "Twice").length,
  );

it.each(cases)("what is pressed twice $what", async ({ open, meanwhile, result, expected }) => {
  const results: Record<string, unknown> = {};
  for (const [way, press] of ways) {
    const thing = await open();
    await thing.waitFor();
    await press(thing, meanwhile);
    await afterReading(page);
    results[way] = await result();
    await page.evaluate(() => program.closePages());
  }
  expect(results).toEqual(Object.fromEntries(ways.map(([way]) => [way, expected])));
});

it("a bot's switch is switched once by two taps that the browser doesn't take for a double one", async () => {
  const tapTwice = clicks(150, false, 1);
  await tapTwice(await openBotButton("Off", "news"), () => showBotButton("On", "news"));
  await afterReading(page);
  expect(await page.getByText("Noted: ").allInnerTexts()).toEqual(["Noted: news"]);
});
