import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { openProgram } from "./openProgram.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { chats: 200 } });
  await page.getByRole("option").nth(12).waitFor();
  await page.evaluate(async () => {
    const { chats } = program.models!.openAccounts.active;
    for (const list of ["main", "archive"] as const) await chats.loadAll(list, () => true);
  });
});

interface Row {
  readonly id: string;
  readonly y: number;
}

/** The rows that can be seen, from the top, once they have stopped changing. */
const rows = (list = page.getByRole("listbox")): Promise<Row[]> =>
  list.evaluate(async (list) => {
    const read = () =>
      [...list.querySelectorAll("[role=option]")]
        .map((row) => ({ id: row.id, y: Math.round(row.getBoundingClientRect().y) }))
        .filter(({ y }) => y > 100 && y < 700)
        .sort((a, b) => a.y - b.y);
    let last = "";
    for (let still = 0; still < 6; ) {
      await new Promise(requestAnimationFrame);
      const now = JSON.stringify(read());
      still = now === last ? still + 1 : 0;
      last = now;
    }
    return read();
  });
const chatIdOf = ({ id }: Row) => Number(/-?\d+$/.exec(id)![0]);

/** Above every other chat. */
let order = 2n ** 63n - 1000n;
/** Puts chats on top of the list, one after the other. */
async function bringUp(...chatIds: readonly number[]): Promise<void> {
  const updates = chatIds.map((chat_id) => {
    order += 1n;
    const list = { "@type": "chatListMain" };
    // Pinned, or it would stand below those that are.
    const position = { "@type": "chatPosition", list, order: `${order}`, is_pinned: true };
    return { "@type": "updateChatPosition", chat_id, position };
  });
  await page.evaluate((all) => {
    for (const update of all) program.tell(update);
  }, updates);
}

beforeEach(() => page.getByRole("listbox").evaluate((list) => list.parentElement!.scrollTo(0, 0)));

it.each(["pressed", "on its way"])(
  "opens the row that was aimed at, whatever comes up (the mouse is %s)",
  async (state) => {
    const shown = await rows();
    const pressed = shown[3]!;
    const title = await page.locator(`[id="${pressed.id}"] [dir=auto]`).first().innerText();
    await page.mouse.move(100, pressed.y + 30);
    if (state === "pressed") await page.mouse.down();
    await bringUp(chatIdOf(shown[6]!), chatIdOf(shown[7]!));
    await page.mouse.move(110, pressed.y + 35);
    expect(await rows()).toEqual(shown);
    if (state !== "pressed") await page.mouse.down();
    await page.mouse.up();
    // On a busy machine it may have become a long press.
    const opened = page.getByRole("heading", { name: title }).or(page.getByRole("menu", { name: title }));
    await opened.waitFor();
    await page.keyboard.press("Escape");
    await expect
      .poll(async () => (await rows()).slice(0, 2).map(chatIdOf))
      .toEqual([shown[7]!, shown[6]!].map(chatIdOf));
  },
);

it("offers chats to forward to in the same places, whoever writes meanwhile", async () => {
  await page.evaluate(() => program.open("chatPicker", { titleKey: "chatForwardToTitle" }));
  const list = page.getByRole("listbox", { name: "Forward to" });
  await list.getByRole("option").nth(7).waitFor();
  const shown = await rows(list);
  const wanted = chatIdOf(shown[5]!);
  await bringUp(wanted);
  await expect
    .poll(() => page.evaluate(() => program.models!.openAccounts.active.chats.list("main")[0]!.chatId))
    .toBe(wanted);
  expect(await rows(list)).toEqual(shown);
  await page.keyboard.press("Escape");
  await list.waitFor({ state: "detached" });
});

it("shows new messages on top, and leaves what is read further down in its place", async () => {
  const atTop = await rows();
  await bringUp(chatIdOf(atTop[5]!));
  expect((await rows())[0]!.id).toBe(atTop[5]!.id);

  await page.getByRole("listbox").evaluate((list) => list.parentElement!.scrollTo(0, 3000));
  const below = await rows();
  await bringUp(...(await lastChats(6)));
  expect(await rows()).toEqual(below);
  // One that is read comes up itself: those below it stay.
  await bringUp(chatIdOf(below[1]!));
  expect((await rows()).slice(-5)).toEqual(below.slice(-5));
});

const lastChats = (count: number): Promise<number[]> =>
  page.evaluate(
    (wanted) =>
      program
        .models!.openAccounts.active.chats.list("main")
        .slice(-wanted)
        .map((chat) => chat.chatId),
    count,
  );
