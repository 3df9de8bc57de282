import { readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import type { message } from "../../protocol/generated/td.ts";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { makeDirectory } from "./makeDirectory.ts";

const directories = join(import.meta.dirname, "directories");

/** What became of what was on its way. */
const arrived = [
  "An edit that waits",
  "What will be changed",
  "A text that waits",
  "A photo that waits",
  "An album that waits",
  "messagePhoto",
  "messageVoiceNote",
  "A poll that waits?",
];

let page: Page;
const row = (title: string) => page.getByRole("option").filter({ hasText: title }).first();
const field = (name: string | RegExp) => page.getByRole("textbox", { name }).last();
const textIn = async (input: Locator) => (await input.innerText()).trim();

async function openWith(pin: string): Promise<void> {
  await page.getByRole("heading", { name: "Enter PIN" }).waitFor();
  await page.keyboard.type(pin);
  await page.getByRole("heading", { name: "Enter PIN" }).waitFor({ state: "detached" });
}

it.each(readdirSync(directories))("finds everything that a version left: %s", async (name) => {
  const data = makeDirectory(join(directories, name));
  const read = (file: string) => JSON.parse(readFileSync(join(data, file), "utf8"));
  const stored = read("preferences.json");
  const host = await runSetUpHost(stored, { data });
  page = await openPage({ locale: "en" });
  const faults: string[] = [];
  page.on("pageerror", ({ message }) => faults.push(message));
  const requests: string[] = [];
  page.on("websocket", (socket) =>
    socket.on("framesent", ({ payload }) =>
      requests.push(...(String(payload).match(/(?<="@type":")\w+/g) ?? [])),
    ),
  );

  await page.goto(host.address);
  await openWith("9999");
  await page.getByText("No chats yet").waitFor();
  const waiting = (kind: string) =>
    Object.keys(read("preferences.json")).filter((key) => key.startsWith(`account.0.${kind}.`));
  // Else the next page repeats what nobody has answered.
  await expect.poll(() => waiting("choice")).toEqual([]);

  await page.goto(page.url());
  await openWith("1234");
  await row("Ana Ferreira").click();
  await expect.poll(() => textIn(field(/./))).toBe("Half an edit");
  for (const text of arrived.slice(0, 5))
    await expect.poll(() => page.getByRole("article").filter({ hasText: text }).count()).toBe(1);
  await page.getByRole("group", { name: "Unsent voice message" }).waitFor();
  await row("Oscar Nyström").click();
  await expect.poll(() => textIn(field(/^Message/))).toBe("Half a text");
  await page.getByRole("button", { name: "Moments" }).click();
  await page.getByRole("button", { name: "Friends' Moments" }).click();
  await page.getByRole("button", { name: "New post" }).click();
  await expect.poll(() => field("Share something…").inputValue()).toBe("Half a post");

  await page.goto(page.url());
  await openWith("1234");
  await row("Canal Street 14").click();
  await expect.poll(() => field("Enter a question").inputValue()).toBe("Half a poll?");

  await page.goto(page.url());
  await openWith("1234");
  await row("Ben Okafor").click();
  await expect.poll(() => field("Add description...").inputValue()).toBe("Half a caption");

  await page.close();
  await host.stop();
  const { messages } = read("support/tdlib/own-words.json") as { messages: readonly message[] };
  const hasArrived = ({ sending_state }: message) => !sending_state;
  expect(messages.filter(hasArrived).map(wordsOf).sort()).toEqual([...arrived].sort());
  // Once each.
  const choices = ["toggleChatIsPinned", "addChatToList", "setUserPrivacySettingRules"];
  expect(requests.filter((type) => choices.includes(type)).sort()).toEqual(choices.toSorted());
  // What Telegram refused stays with the user.
  const refused = "account.0.outbox.5020079191";
  expect(waiting("outbox").filter((key) => key !== refused)).toEqual([]);
  expect(faults).toEqual([]);
  rmSync(data, { recursive: true, force: true });
});

function wordsOf({ content }: message): string {
  if (content["@type"] === "messageText") return content.text.text;
  if (content["@type"] === "messagePoll") return content.poll.question.text;
  return ("caption" in content && content.caption.text) || content["@type"];
}
