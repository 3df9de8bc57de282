/*
 * Presses the same point of the screen twice after a bot's message has had its button renamed. The
 * first press comes right after the change and must do nothing; the second, 700 ms later, must
 * work. The position is measured before the change, since by then the old label is gone.
 */
import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

it("a button that a bot puts in the place of another takes no press that was meant for that one", async () => {
  const page = await openProgram();
  await page.evaluate(async () => {
    const { active } = program.models!.openAccounts;
    await active.chats.loadAll("main", () => true);
    const { chatId, title } = active.chats.list("main").find((chat) => chat.title === "Tram Bot")!;
    program.open("chat", { chatId, title });
  });
  await page.getByRole("button", { name: "Menu" }).click();
  await page.getByRole("button", { name: "/buttons" }).click();
  const { x, y } = await restingBox(page.getByRole("button", { name: "Copy the code" }).last());
  await page.waitForTimeout(700);
  await page.evaluate(async () => {
    const { active } = program.models!.openAccounts;
    const { chatId: chat_id } = active.chats.list("main").find((chat) => chat.title === "Tram Bot")!;
    const place = { from_message_id: 0, offset: 0, limit: 5, only_local: false };
    const { messages } = await active.td.query({ "@type": "getChatHistory", chat_id, ...place });
    const { id: message_id, reply_markup } = messages.find((one) => one?.reply_markup)!;
    // Only the label changes in the copied markup, while what the button does stays. That is why
    // "Copied" can tell for the new button, too, whether a press got through.
    const changed = JSON.parse(JSON.stringify(reply_markup).replace("Copy the code", "Pay for all"));
    program.tell({
      "@type": "updateMessageEdited",
      chat_id,
      message_id,
      edit_date: 0,
      reply_markup: changed,
    });
  });
  await page.getByRole("button", { name: "Pay for all" }).waitFor();
  const copied = page.getByRole("status").getByText("Copied");
  // A click at bare coordinates goes to whatever is there now, like a hand already on its way.
  await page.mouse.click(x + 20, y + 10);
  await page.waitForTimeout(700);
  expect(await copied.count()).toBe(0);
  await page.mouse.click(x + 20, y + 10);
  await copied.waitFor();
  await page.context().close();
});
