import { readdir, rm } from "node:fs/promises";
import { join } from "node:path";

/**
 * Earlier versions let the browser store pictures from chats in the first two. In the others it keeps what a window showed,
 * to bring it back after a crash: words in fields, and the addresses of mini apps, which say who the user is.
 */
const traces = ["Cache", "Code Cache", "Sessions", "Sessions_Encrypted"];
/** Where and how large the window was. */
const settings = "Preferences";

/**
 * Takes what the browser wrote of the user's doings out of its profile, while it doesn't run; if asked to, also all that
 * web pages have stored, the program's own among them.
 */
export async function removeTraces(profile: string, withStorage = false): Promise<void> {
  const folder = join(profile, "Default");
  const names = withStorage ? (await readdir(folder)).filter((name) => name !== settings) : traces;
  await Promise.all(
    names.map((name) => rm(join(folder, name), { recursive: true, force: true, maxRetries: 3 })),
  );
}
