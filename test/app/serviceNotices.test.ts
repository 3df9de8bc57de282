import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

it("shows what Telegram has to say to the account's owner alone, and deletes a session that it gave up", async () => {
  const page = await openProgram();
  await page.getByRole("option").first().waitFor();
  const tell = (type: string, text: string) =>
    page.evaluate(
      ([type, text]) =>
        program.tell({
          "@type": "updateServiceNotification",
          type,
          content: { "@type": "messageText", text: { "@type": "formattedText", text, entities: [] } },
        }),
      [type, text],
    );
  await page.evaluate(() => program.openWithDecoyPin());
  await tell("", "Your account is limited.\nUntil Monday");
  await page.waitForTimeout(1000);
  const notice = page.getByRole("alertdialog");
  expect(await notice.count()).toBe(0);
  await page.evaluate(() => {
    program.models!.appLock.lock();
    program.models!.appLock.verifyPin("1234");
  });
  await notice.waitFor();
  expect(await notice.innerText()).toContain("Your account is limited.\nUntil Monday");
  expect(await notice.getByRole("button").allInnerTexts()).toEqual(["OK"]);
  await tell("AUTH_KEY_DROP_DUPLICATE", "Log in again");
  await notice.getByRole("button", { name: "OK" }).click();
  await notice.getByText("Log in again").waitFor();
  expect(await notice.getByRole("button").allInnerTexts()).toEqual(["Cancel", "Log Out"]);
  await notice.getByRole("button", { name: "Log Out" }).click();
  await page.getByText("Log in to Telegram").waitFor();
});
