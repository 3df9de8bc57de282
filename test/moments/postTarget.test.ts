import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

it("a post stays with the channel that it was begun for, though its writer was called away", async () => {
  const page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("option").first().waitFor();
  const [alpha, beta] = await page.evaluate(async () => {
    const { td } = program.models!.openAccounts.active;
    const create = (title: string) =>
      td.query({ "@type": "createNewSupergroupChat", title, is_channel: true, description: "" });
    return [(await create("Alpha")).id, (await create("Beta")).id];
  });
  const openChat = (chatId = 0) =>
    page.evaluate((id) => {
      const { chatDeepLinks } = program.models!.openAccounts.active;
      chatDeepLinks.openChat({ chatId: id, title: "" });
    }, chatId);
  /** Channels stand in the order of their news. */
  const write = async (chatId?: number) => {
    await openChat(chatId);
    await page.waitForTimeout(1100);
    await page.locator("[contenteditable=true]").last().fill("News");
    await page.keyboard.press("Enter");
    await page.waitForTimeout(500);
  };
  const target = () => page.getByRole("button", { name: /^Post to/ }).innerText();
  const field = page.getByRole("textbox", { name: "Share something…" });

  await write(alpha);
  await page.evaluate(() => program.open("newPost", {}));
  await field.fill("For Alpha alone");
  expect(await target()).toContain("Alpha");
  await write(beta);
  await page.evaluate(() => program.open("newPost", {}));
  await expect.poll(() => field.inputValue()).toBe("For Alpha alone");
  expect(await target()).toContain("Alpha");

  // Given up, it leaves nothing for the next one.
  const notifies = page.getByRole("switch", { name: "Notify subscribers" });
  await notifies.click();
  await field.fill("");
  await page.keyboard.press("Escape");
  await field.waitFor({ state: "detached" });
  await page.evaluate((id) => program.open("newPost", { channelIds: [id] }), beta!);
  await notifies.waitFor();
  expect(await notifies.getAttribute("aria-checked")).toBe("true");
  expect(await page.getByText("Select channel").count()).toBe(0);
});
