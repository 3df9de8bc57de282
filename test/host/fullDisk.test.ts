/*
 * Sends a message while the preferences can't be written, then makes room and checks that the text
 * reaches the file. Closing the window must ask first in the one state and not in the other;
 * `asked` collects the dialogs of both.
 */
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

test("what the disk doesn't take isn't lost with the window unasked, and is stored once there is room", async () => {
  const host = await runSetUpHost({}, { simulator: { answers: { sendMessage: { takes: 1_000_000 } } } });
  const file = join(host.data, "preferences.json");
  const page = await openPage({ locale: "en" });
  const asked: string[] = [];
  // To dismiss a `beforeunload` dialog is to stay, so the page lives on for the second half.
  page.on("dialog", (dialog) => {
    asked.push(dialog.type());
    void dialog.dismiss();
  });
  await page.goto(host.address);
  await page.getByRole("option", { name: /^Ana Ferreira/ }).click();
  const field = page.getByRole("textbox", { name: /^Message/ }).last();

  // A directory in the file's place refuses it as a full disk does.
  rmSync(file);
  mkdirSync(join(file, "blocked"), { recursive: true });
  await field.pressSequentially("Still on its way");
  await field.press("Enter");
  await page.getByText("can't be saved").waitFor();
  // Without this option the page would close unasked; with it the call doesn't wait for the
  // closing, hence the polls.
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => asked).toEqual(["beforeunload"]);

  rmSync(file, { recursive: true });
  // Nothing is typed in between: the program has to try again by itself.
  await page.getByText("can't be saved").waitFor({ state: "detached" });
  expect(readFileSync(file, "utf8")).toContain("Still on its way");
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => page.isClosed()).toBe(true);
  expect(asked).toHaveLength(1);
});
