// `npm start` and `npm run demo`: installs and builds what is missing, then runs the program.

import { checkDisplay, findBrowser } from "../host/window/browser.mjs";
import { fail } from "./common.mjs";
import { installPackages } from "./install.mjs";

try {
  if (!process.argv.includes("--no-window")) {
    checkDisplay();
    findBrowser();
  }
  installPackages();
  const { importHost } = await import("./build.mjs");
  const { main } = await importHost();
  // Measurements put a page of their own in the program's place.
  await main(process.argv.slice(2), process.env.ZELK_PAGE);
} catch (error) {
  if (error.name === "PlainError") fail(error.message);
  console.error(error);
  process.exit(1);
}
