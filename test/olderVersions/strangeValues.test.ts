import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

const chat = -1001420000014;
const stores = [
  ...["message", "answer", "poll", "checklist", "media", "voices", "pictures", "comment"].map(
    (kind) => `unfinishedForm.${kind}.${chat}`,
  ),
  `unfinishedForm.edit.${chat}.1048576`,
  "unfinishedForm.post.0",
  "unfinishedForm.pictures.0",
  "unfinished.newChat.group",
  `unfinished.members.${chat}`,
  `outbox.${chat}`,
  `choice.muted/${chat}`,
  `choice.reactions/${chat}`,
  `choice.messagePins/${chat}`,
  "choice.privacy/userPrivacySettingShowStatus",
  "beforeChoice.privacy/userPrivacySettingShowStatus",
  "choice.bedtime",
  "readLater",
  "musicPlaylist",
  "summaries",
  "dailySummaries",
  "videoPositions",
  "openChat",
  "postingIdentities",
];

it.each([
  '{"later":{"kind":"sonnet"}}',
  '[{"later":"sonnet"}]',
  '{"entries":[{"parts":[{"content":{}}]}],"edits":[null],"arrived":[]}',
  "null",
])("works with what another version may have stored everywhere: %s", async (text) => {
  const stored = Object.fromEntries(stores.map((key) => [`account.0.${key}`, text]));
  const page = await openProgram(
    { preferences: { ...stored, "zelk.proxy.list": [text], cleanModeSnapshot: text } },
    { viewport: { width: 1280, height: 800 } },
  );
  page.setDefaultTimeout(10_000);
  const faults: string[] = [];
  page.on("pageerror", ({ message }) => faults.push(message));
  await page.getByRole("option").filter({ hasText: "Canal Street 14" }).click();
  await page.getByRole("textbox", { name: /^Message/ }).click();
  await page.keyboard.type("Hello");
  await page.keyboard.press("Enter");
  await page.getByRole("article").filter({ hasText: "Hello" }).last().waitFor();
  for (const [name, sign] of [
    ["readLaterInbox", "No items yet"],
    ["proxySettings", "No proxies yet"],
    ["newPost", "Post"],
  ] as const) {
    await page.evaluate((name) => program.open(name as "settings", {}), name);
    await page.getByText(sign).filter({ visible: true }).first().waitFor();
  }
  expect(faults).toEqual([]);
  // It goes back to the version that knows it.
  const left = await page.evaluate(async () => (await program.leave()).preferences!);
  const kept = stores.filter((key) =>
    [key, `unreadable.${key}`].some((one) => left[`account.0.${one}`] === text),
  );
  const replaced = ["openChat", "postingIdentities"];
  expect(stores.filter((key) => !kept.includes(key) && !replaced.includes(key))).toEqual([]);
  await page.context().close();
});
