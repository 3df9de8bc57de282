import { afterAll } from "vitest";
import { openBrowser } from "./openBrowser.ts";

// The next file gets a browser without pages, which would slow it down.
afterAll(async () => {
  const browser = await openBrowser();
  await browser.close();
});
