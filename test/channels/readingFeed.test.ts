import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { restingBox } from "../support/restingBox.ts";
import { turnWheel } from "../support/turnWheel.ts";

declare const program: Program;

let page: Page;

beforeEach(async () => {
  const storm = { updates: 0, kinds: ["updateNewMessage"] as const, chatIds: [0] };
  page = await openProgram({ simulator: { storm } });
  await page.evaluate(async () => {
    const { client, openAccounts } = program.models!;
    const { chat_ids } = await client.query({ "@type": "searchChats", query: "Community Garden", limit: 1 });
    Object.assign(program.simulator.storm!, { chatIds: chat_ids });
    program.open("topicChat", { chat: openAccounts.active.chats.find(chat_ids[0]!)! });
  });
  await page.getByRole("article").nth(2).waitFor();
});

afterEach(() => page.context().close());

const receive = (updates: number) =>
  page.evaluate(async (count) => {
    Object.assign(program.simulator.storm!, { updates: count });
    await program.models!.client.query({ "@type": "testGetDifference" });
  }, updates);

const unreadCount = () =>
  page.evaluate(async () => {
    const chat_id = program.simulator.storm!.chatIds![0]!;
    return (await program.models!.client.query({ "@type": "getChat", chat_id })).unread_count;
  });

/** What stands in view, and where to a part of a pixel; the edge of a post above it may peep in. */
const inView = () =>
  page.getByRole("article").evaluateAll((posts) => {
    const inset = 8;
    const { top, bottom } = posts[0]!.closest("section")!.getBoundingClientRect();
    return posts.flatMap((post) => {
      const box = post.getBoundingClientRect();
      return box.bottom > top + inset && box.top < bottom ? `${box.top.toFixed(2)} ${post.textContent}` : [];
    });
  });

it("nothing that comes moves or reads what stands above the reader, until they want to see it", async () => {
  await page.waitForTimeout(500);
  for (const [way, count, all] of [
    [0, 30, 30],
    [700, 5, 35],
    [0, 150, 185],
  ] as const) {
    await page.mouse.move(180, 400);
    if (way > 0) await turnWheel(page, way);
    await page.waitForTimeout(500);
    const before = await inView();
    const unread = await unreadCount();
    await receive(count);
    await page.getByRole("button", { name: `${all} new posts`, exact: true }).waitFor();
    expect(await inView()).toEqual(before);
    expect(await unreadCount()).toBe(unread + count);
  }
  await page.getByRole("button", { name: "185 new posts" }).click();
  await expect.poll(async () => (await inView())[0]).toContain("Number 149");
  await expect.poll(unreadCount).toBe(0);
  expect(await page.getByRole("button", { name: "new posts" }).count()).toBe(0);
});

it("what others comment waits until the reader asks for it", async () => {
  await page.getByRole("article").first().getByRole("button", { name: "Comment" }).click();
  const sheet = page.getByRole("dialog");
  /** Others answer the post, or a comment of theirs: by their numbers. */
  const comment = (...answers: readonly (readonly [number, number])[]) =>
    page.evaluate(async (all) => {
      const chat_id = program.simulator.storm!.chatIds![0]!;
      const { last_message } = await program.models!.client.query({ "@type": "getChat", chat_id });
      const idOf = (number: number) => last_message!.id + number * 2 ** 20;
      for (const [number, answered] of all) {
        const text = { "@type": "formattedText", text: `Comment ${number}`, entities: [] };
        const content = { "@type": "messageText", text };
        const reply_to = { "@type": "messageReplyToMessage", chat_id, message_id: idOf(answered) };
        const message = { ...last_message!, id: idOf(number), is_outgoing: false, content, reply_to };
        program.tell({ "@type": "updateNewMessage", message });
      }
    }, answers);
  const places = () =>
    sheet
      .getByRole("article")
      .evaluateAll((all) => all.map((one) => `${one.getBoundingClientRect().top} ${one.textContent}`));
  await comment([1, 0], [2, 0]);
  await restingBox(sheet.getByText("Comment 2"));
  const before = await places();
  await comment([3, 1], [4, 0]);
  const banner = sheet.getByRole("button", { name: "2 new messages" });
  await banner.waitFor();
  // The post itself counts them.
  expect((await places()).slice(1)).toEqual(before.slice(1));
  await banner.click();
  for (const words of ["Comment 3", "Comment 4"]) await sheet.getByText(words).waitFor();
});
