import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { restingBox } from "../support/restingBox.ts";
import { openProgram } from "./openProgram.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram();
  await page.getByRole("option").filter({ hasText: "Oscar Nyström" }).click();
  // The list of chats, which says it too, may still be on its way out.
  await restingBox(page.locator("[data-bubble-row]", { hasText: "And walk them in at home" }));
});

let count = 0;

/** Oscar writes words that lead somewhere; "him" is himself. */
async function receive(text: string, url: string): Promise<void> {
  count += 1;
  await page.evaluate(
    async ({ text, url, count }) => {
      const { td } = program.models!.openAccounts.active!;
      const { id: chat_id } = await td.query({ "@type": "searchPublicChat", username: "oscarn" });
      const type =
        url === "him"
          ? { "@type": "textEntityTypeMentionName", user_id: chat_id }
          : { "@type": "textEntityTypeTextUrl", url };
      const entities = [{ "@type": "textEntity", offset: 0, length: text.length, type }];
      const content = { "@type": "messageText", text: { "@type": "formattedText", text, entities } };
      const sender_id = { "@type": "messageSenderUser", user_id: chat_id };
      const date = Math.floor(Date.now() / 1000);
      const message = {
        "@type": "message",
        id: 2 ** 40 + count * 2 ** 20,
        chat_id,
        sender_id,
        date,
        content,
      };
      program.tell({ "@type": "updateNewMessage", message });
    },
    { text, url, count },
  );
}

it.each([
  [
    "https://www.bank.example/login?id=4711,evil.example",
    "https://bank.example.evil.example/x",
    "bank.example.evil.example/x",
  ],
  ["@the_bank", "him", "t.me/oscarn"],
])("%s asks before it leads elsewhere, and says where", async (words, url, address) => {
  await receive(words, url);
  await page.getByRole("link", { name: words }).click();
  const question = page.getByRole("alertdialog");
  await question.getByText(address).waitFor();
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  await page.getByRole("link", { name: words }).waitFor();
});

it("somebody who is called by their own name is shown at once", async () => {
  await receive("@OscarN", "him");
  await page.getByRole("link", { name: "@OscarN" }).click();
  await page.getByRole("link", { name: "@OscarN" }).waitFor({ state: "detached" });
  expect(await page.getByRole("alertdialog").count()).toBe(0);
});
