/*
 * Checks that a draft which the host couldn't save comes back from the browser, and comes back to
 * the right data directory. One page visits three hosts in turn: the first directory's, the
 * other's at the same origin, and the first's again. The order matters, as the middle visit is
 * where the draft could turn up in the wrong place.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { openPage } from "../support/openPage.ts";
import { runHost } from "../support/runHost.ts";
import { settledPreferences } from "../support/runSetUpHost.ts";

const folders = ["one", "another"].map((name) => mkdtempSync(join(tmpdir(), `zelk-${name}-`)));
for (const folder of folders)
  writeFileSync(join(folder, "preferences.json"), JSON.stringify(settledPreferences));
afterAll(() => {
  for (const folder of folders) rmSync(folder, { recursive: true, maxRetries: 5 });
});

test("words that only the browser has are for their own data directory, whichever opens next at that port", async () => {
  const [own = "", other = ""] = folders;
  const page = await openPage({ locale: "en" });
  const start = async (data: string) => {
    const host = await runHost({ data, takesUsualPort: true });
    await page.goto(host.address);
    await page.getByRole("option", { name: /^Ana Ferreira/ }).click();
    return { host, field: page.getByRole("textbox", { name: /^Message/ }).last() };
  };
  const { host, field } = await start(own);
  const file = join(own, "preferences.json");
  const before = readFileSync(file);
  // A directory in the file's place refuses it as a full disk does.
  rmSync(file);
  // The folder inside keeps the directory from being empty, so a file can't be renamed over it
  // either.
  mkdirSync(join(file, "blocked"), { recursive: true });
  await field.pressSequentially("For Ana alone");
  await page.getByText("can't be saved").waitFor();
  // Killed outright, the host has no chance to save the draft while it ends.
  host.process.kill("SIGKILL");
  await page.getByText("Zelk has ended").waitFor();
  rmSync(file, { recursive: true });
  // These preferences were read before the typing, so the draft can't come from them later.
  writeFileSync(file, before);

  // With this copy the second host is to open at the first one's origin. At another one the
  // browser would keep separate storage, and the test would prove nothing.
  writeFileSync(join(other, "host.json"), readFileSync(join(own, "host.json")));
  const second = await start(other);
  expect(new URL(second.host.address).origin).toBe(new URL(host.address).origin);
  await second.field.pressSequentially("Hello");
  expect(await second.field.innerText()).toBe("Hello");
  await second.host.stop();

  const again = await start(own);
  await expect.poll(() => again.field.innerText()).toBe("For Ana alone");
});
