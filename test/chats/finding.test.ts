/*
 * Types names into the search fields of several pages and checks that the wanted chat comes up as
 * the first option, then has the simulator refuse searches and checks that the button to retry is
 * in view. All tests share one page, so each closes what it opened and waits until its search
 * field is gone. The `open` functions in both tables run in the browser, not here.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "./openProgram.ts";
import type { Program } from "./programPage.tsx";
import { setAnswers } from "./setAnswers.ts";

/**
 * Exists only in the browser's page. A function given to `page.evaluate` may use it, but no
 * variable of this file.
 */
declare const program: Program;

let page: Page;
beforeAll(async () => {
  // `setAnswers` writes into this object later, so it has to be there from the start, though
  // empty.
  page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("option").filter({ hasText: "Group Assistant" }).waitFor();
});

const contacts: readonly (readonly [string, string])[] = [
  ["marquez ro", "Rosa Márquez"],
  ["rosamarquez", "Rosa Márquez"],
];
/** What somebody types, and whom it has to find. */
const chats: typeof contacts = [
  ...contacts,
  ["ines", "Inés Castellanos"],
  ["castell ine", "Inés Castellanos"],
  ["yildiz", "Elif Yıldız"],
  ["فريد المنصورى", "فريد المنصوري"],
  ["준호", "김준호"],
  ["陳美玲", "陈美玲"],
  ["佐藤宏", "佐藤 宏"],
  ["נועה ברק", "נועה ברק"],
  ["@clara_h", "Clara Hoffmann"],
  ["t.me/benokafor", "Ben Okafor"],
  ["saved", "Saved Messages"],
  ["自転車", "自転車と写真"],
  ["写真", "自転車と写真"],
  ["haus-musik", "Hausmusik am Kanal 🎻"],
  ["marche", "Le marché du samedi"],
];

const places = {
  "the search": { wanted: chats, open: () => program.open("search", {}) },
  "the list to forward to": {
    wanted: chats,
    open: () => program.open("chatPicker", { titleKey: "chatForwardToTitle" }),
  },
  "the list to invite from": {
    wanted: contacts,
    open: () =>
      program.open("contactPicker", { title: "addMembersInviteMembersTitle", onSubmit: async () => {} }),
  },
  "a large group's list of members": {
    wanted: [["nystrom", "Oscar Nyström"]],
    open: () => {
      const { chats } = program.models!.openAccounts.active;
      const { chatId } = chats.list("main").find(({ title }) => title === "Slow Hikers")!;
      program.open("chatMembers", { chatId });
    },
  },
} as const;

it.each(Object.entries(places))("%s finds names however they are typed", async (_, { wanted, open }) => {
  await page.evaluate(open);
  const missing: string[] = [];
  for (const [text, name] of wanted) {
    await page.getByRole("searchbox").last().fill(text);
    // `first()` comes before the filter, so a match further down the list doesn't count.
    const best = page.getByRole("option").first().filter({ hasText: name });
    // A miss is noted instead of thrown, so one run names every text that failed.
    await best.waitFor({ timeout: 5000 }).catch(() => missing.push(text));
  }
  expect(missing).toEqual([]);
  await page.evaluate(() => program.closePages());
  await page.getByRole("searchbox").first().waitFor({ state: "detached" });
});

const searches = {
  "all chats": {
    request: "searchMessages",
    open: () => program.open("search", {}),
  },
  "a chat": {
    request: "searchChatMessages",
    open: () => {
      const { chats } = program.models!.openAccounts.active;
      const { chatId, title } = chats.list("main").find(({ title }) => title === "Slow Hikers")!;
      program.open("chatSearch", { chatId, title });
    },
  },
} as const;

it.each(Object.entries(searches))("whoever searches %s sees at once when that fails", async (_, search) => {
  await page.evaluate(search.open);
  const field = page.getByRole("searchbox").last();
  await field.fill("a");
  if (search.request === "searchMessages")
    await page.getByRole("tab", { name: "Message", exact: true }).click();
  // A twelfth result has to stand there before the search fails, so the button is tested against a
  // long list.
  await page.locator('[aria-posinset="12"]').last().waitFor();
  await setAnswers(page, { [search.request]: { refused: 1, error: "500 Busy" } });
  await field.fill("th");
  const again = page.getByRole("button", { name: "Try again" });
  await again.waitFor();
  const { y, height } = (await again.boundingBox())!;
  // The button's lower edge counts: on a screen 800 high, one at 700 that is 48 high ends at 748
  // and passes.
  expect(y + height).toBeLessThan(page.viewportSize()!.height);
  // Replaces the whole rule for this request, which drops the refusal before the second try.
  await setAnswers(page, { [search.request]: {} });
  await again.click();
  await again.waitFor({ state: "detached" });
  await page.evaluate(() => program.closePages());
  await field.waitFor({ state: "detached" });
});
