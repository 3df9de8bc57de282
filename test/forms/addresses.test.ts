/*
 * Checks that an address typed into the settings isn't used before its user is done with it, and
 * that the proxy form names a wrong port and leads to it. One page, opened before the tests,
 * serves them all, and `field` takes the last match because earlier pages may still be in the
 * document. The interruptions in `calledAway` run one after another over the same half-written
 * text, which is then completed.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { missCall } from "../support/missCall.ts";

declare const program: Program;

let page: Page;
const field = (name: string) => page.getByRole("textbox", { name, exact: true }).last();

beforeAll(async () => {
  page = await openProgram({
    simulator: { answers: {}, history: 300 },
    preferences: { "translation.enabled": true, "translation.provider": "lingva" },
  });
  await page.getByRole("option").first().waitFor();
});

const calledAway: Readonly<Record<string, () => Promise<unknown>>> = {
  "the lock": () =>
    page.evaluate(async () => {
      const { appLock } = program.models!;
      await appLock.setPin("1234");
      // The pause lets the lock cover the page before the PIN opens it again.
      appLock.lock();
      await new Promise((resolve) => setTimeout(resolve, 300));
      appLock.verifyPin("1234");
    }),
  "a call": () => missCall(page),
  "another window": () =>
    page.evaluate(() => {
      // For the length of one event the document claims to have no focus, as when the whole window
      // loses it rather than the field alone.
      document.hasFocus = () => false;
      document.activeElement!.dispatchEvent(new FocusEvent("focusout", { bubbles: true }));
      document.hasFocus = () => true;
    }),
  "a notification": () =>
    page.evaluate(() => {
      const { chats, chatDeepLinks } = program.models!.openAccounts.active;
      const { chatId, title } = chats.list("main")[0]!;
      chatDeepLinks.openChat({ chatId, title });
    }),
};

it.each([
  { name: "translationSettings", label: "URL" },
  { name: "summarySettings", label: "API base URL" },
] as const)("$name: nothing is sent to half an address", async ({ name, label }) => {
  const inUse = () =>
    page.evaluate(
      (about) =>
        about === "URL" ? program.models!.translation.lingvaEndpoint : program.models!.summaries.baseUrl,
      label,
    );
  // The half address must never replace this value, whichever interruption comes.
  const before = await inUse();
  const open = () => page.evaluate((given) => program.open(given, {}), name);
  await open();
  await field(label).fill("https://transl");
  for (const [way, goAway] of Object.entries(calledAway)) {
    await goAway();
    await page.waitForTimeout(100);
    expect(await inUse(), way).toBe(before);
  }
  await open();
  // Where they were.
  await getsKeyboard(field(label));
  await page.keyboard.press("End");
  await page.keyboard.type("ate.example");
  expect(await inUse()).toBe(before);
  await page.keyboard.press("Escape");
  await expect.poll(inUse).toBe("https://translate.example");
});

it("a proxy's form says what is wrong, and leads there", async () => {
  await page.evaluate(() => program.open("proxyEdit", {}));
  await field("Server").fill("proxy.example");
  await field("Port").fill("99999");
  // While the port is merely typed there is no complaint; it takes Enter to bring it.
  expect(await page.getByText("Ports go from").count()).toBe(0);
  await page.keyboard.press("Enter");
  await page.getByText("Ports go from 1 to 65535").waitFor();
  await field("Password").press("Enter");
  // Enter was pressed in another field, yet the keyboard has to land in the one that is wrong.
  await getsKeyboard(field("Port"));
  await field("Port").fill("999");
  await page.getByText("Ports go from").waitFor({ state: "detached" });
  await field("Password").press("Enter");
  // With 999 the port is in range, so the same key now closes the form.
  await field("Port").waitFor({ state: "detached" });
});
