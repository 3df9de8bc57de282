import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { openTestPage } from "../support/openTestPage.ts";

declare const program: Program;

it("a message that is sent while the user looks at what is to be sent later leaves that list", async () => {
  const page = await openProgram();
  await page.getByRole("option", { name: /^Karin/ }).click();
  await page.getByRole("button", { name: "Chat Info" }).click();
  const schedule = (text: string, seconds: number) =>
    page.evaluate(
      async ([words, wait]) => {
        const { client } = program.models!;
        const found = await client.query({ "@type": "searchContacts", query: "Karin", limit: 1 });
        const chat = await client.query({ "@type": "createPrivateChat", user_id: found.user_ids[0]! });
        const send_date = Math.floor(Date.now() / 1000) + wait;
        const scheduling_state = { "@type": "messageSchedulingStateSendAtDate", send_date } as const;
        await client.query({
          "@type": "sendMessage",
          chat_id: chat.id,
          options: { "@type": "messageSendOptions", scheduling_state },
          input_message_content: {
            "@type": "inputMessageText",
            text: { "@type": "formattedText", text: words },
          },
        });
      },
      [text, seconds] as const,
    );
  await schedule("Tomorrow", 86_400);
  await page.getByRole("button", { name: "Scheduled messages" }).click();
  const texts = () => page.getByRole("dialog").getByRole("listitem").allInnerTexts();
  await expect.poll(texts).toEqual([expect.stringContaining("Tomorrow")]);
  // TDLib tells of a deletion when Telegram has just taken it.
  await page.evaluate(async () => {
    const { client } = program.models!;
    const found = await client.query({ "@type": "searchContacts", query: "Karin", limit: 1 });
    const { id: chat_id } = await client.query({
      "@type": "createPrivateChat",
      user_id: found.user_ids[0]!,
    });
    const { messages } = await client.query({ "@type": "getChatScheduledMessages", chat_id });
    const message = messages[0]!;
    const ids = { chat_id, message_ids: [message.id], is_permanent: true, from_cache: false };
    client.tellLocally({ "@type": "updateDeleteMessages", ...ids });
    client.tellLocally({ "@type": "updateMessageSendSucceeded", message, old_message_id: 1 });
  });
  await expect.poll(texts).toEqual([expect.stringContaining("Tomorrow")]);
  const soon = page.getByRole("listitem").filter({ hasText: "In a moment" });
  const question = page.getByRole("alertdialog");
  await Promise.all([soon.waitFor(), schedule("In a moment", 5)]);
  await soon.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor();
  await soon.waitFor({ state: "detached" });
  await question.getByRole("button", { name: "Delete" }).click();
  await page.getByText("This doesn’t exist, or no longer does").waitFor();

  const cancel = page.getByRole("button", { name: "Cancel" });
  await cancel.click();
  await question.getByRole("button", { name: "Cancel" }).click();
  await expect.poll(texts).toEqual([expect.stringContaining("Tomorrow")]);
  await cancel.click();
  await question.getByRole("button", { name: "Delete" }).click();
  await expect.poll(texts).toEqual([]);
});

it("what waits behind pictures that are being made ready is among what is to be sent later, and can be called off", async () => {
  const page = await openProgram();
  await page.evaluate(() => {
    Object.assign(program.models!.openAccounts.active, { prepareLocalMedia: () => new Promise(() => {}) });
  });
  await page.getByRole("option", { name: /^Karin/ }).click();
  const field = page.getByRole("textbox", { name: "Message" });
  await field.click();
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(9, 9);
    canvas.getContext("2d");
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([await canvas.convertToBlob()], "tile.png"));
    document.activeElement!.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  });
  await page.getByRole("dialog").getByRole("button", { name: "Send", exact: true }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await field.click();
  await page.keyboard.type("Happy birthday");
  await page.getByRole("button", { name: "Schedule message" }).click();
  await page.getByRole("button", { name: "Schedule", exact: true }).click();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Chat Info" }).click();
  await page.getByRole("button", { name: "Scheduled messages" }).click();
  const item = page.getByRole("dialog").getByRole("listitem");
  await item.filter({ hasText: "Happy birthday" }).waitFor();
  await item.getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await page.getByText("No scheduled messages").waitFor();
});

it("what is to be sent in five minutes is, though the machine's clock is an hour behind", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  await page.evaluate(() =>
    program.start({ simulator: { now: () => Math.floor(Date.now() / 1000) + 3600 } }),
  );
  await page.getByRole("option", { name: /^Karin/ }).click();
  await page.getByRole("textbox", { name: "Message" }).click();
  await page.keyboard.type("Dinner is ready");
  await page.getByRole("button", { name: "Schedule message" }).click();
  await page.getByRole("button", { name: "Schedule", exact: true }).click();
  await page.getByText("Message scheduled").waitFor();
  const wait = await page.evaluate(async () => {
    const { client } = program.models!;
    const found = await client.query({ "@type": "searchContacts", query: "Karin", limit: 1 });
    const chat = await client.query({ "@type": "createPrivateChat", user_id: found.user_ids[0]! });
    const { messages } = await client.query({ "@type": "getChatScheduledMessages", chat_id: chat.id });
    const state = messages[0]?.scheduling_state;
    const time = await client.query({ "@type": "getOption", name: "unix_time" });
    return state && "send_date" in state && "value" in time ? state.send_date - Number(time.value) : 0;
  });
  expect(wait).toBeGreaterThan(200);
  expect(wait).toBeLessThanOrEqual(300);
});

it("a time that passes while the user chooses makes room for the next one", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  await page.clock.install({ time: new Date("2026-12-31T23:50:00") });
  await page.evaluate(() => program.start());
  await page.getByRole("option", { name: /^Karin/ }).click();
  await page.getByRole("textbox", { name: "Message" }).click();
  await page.keyboard.type("Happy new year");
  await page.getByRole("button", { name: "Schedule message" }).click();
  const shown = () => page.getByRole("spinbutton").evaluateAll((all) => all.map((one) => one.ariaValueText));
  await expect.poll(shown).toEqual(["Thu, Dec 31", "23", "55"]);
  await page.clock.setSystemTime(new Date("2027-01-01T00:10:00"));
  // The texts of another day are drawn, but not under the finger that is on its way to the button.
  await page.clock.runFor(11_000);
  expect(await shown()).toEqual(["Thu, Dec 31", "23", "55"]);
  await page.getByRole("button", { name: "Schedule", exact: true }).click();
  await expect.poll(shown).toEqual(["Fri, Jan 1", "00", "11"]);
  await page.getByRole("button", { name: "Schedule", exact: true }).click();
  await page.getByText("Message scheduled").waitFor();
});
