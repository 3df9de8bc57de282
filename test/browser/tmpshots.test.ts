/*
 * Walks through the proxy screens at phone and desktop size and saves a picture of each stage. A
 * small local server supplies the proxy list, a simulated host starts at the phone step, and one
 * browser page clicks its way from the list through editing, deleting and adding to the rescue.
 * The steps build on each other, so leaving one out changes what the later pictures show. Nothing
 * is compared: the test fails when a step throws or times out.
 */
import { createServer } from "node:http";
import { test } from "vitest";
import { openBrowser } from "../support/openBrowser.ts";
import { runHost } from "../support/runHost.ts";

test("shots", async () => {
  const key = "ee0123456789abcdef0123456789abcdef676f6f676c652e636f6d";
  // Gives the same list whatever path is asked for.
  const server = createServer((_, response) => {
    response.end(JSON.stringify({ proxies: [
      { server: "proxy-one.example.org", port: 443, secret: key },
      { server: "unreachable.example.org", port: 443, secret: key },
      { server: "a-very-long-host-name.in-a-far-away-datacenter.some-provider.example.com", port: 65000, type: "http" },
    ] }));
  });
  // Port 0 lets the system choose a free port, which can be read once the server listens.
  await new Promise<void>((r) => server.listen(0, "127.0.0.1", r));
  const port = (server.address() as { port: number }).port;
  const host = await runHost({ simulator: { start: "phone" }, environment: { ZELK_PROXY_CATALOG_URLS: `http://127.0.0.1:${port}/a http://127.0.0.1:1/b`, ZELK_PROXY_BOT_NAME: "proxies_bot", ZELK_API_ID: "1", ZELK_API_HASH: "x", ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true" } });
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({ locale: "en", viewport: { width: 360, height: 800 } });
    page.on("console", (m) => (m.type() === "error") && console.log(m.text()));
    page.on("pageerror", (m) => console.log(String(m)));
    await page.goto(host.address);
    const shot = (name: string) => page.screenshot({ path: `/tmp/shots/${name}.png` });
    // Takes four pictures, such as list-360-light and list-1280-dark, then goes back to the narrow
    // light page so that the single shots that follow look alike.
    const both = async (name: string) => {
      for (const scheme of ["light", "dark"] as const) for (const [w, h] of [[360, 800], [1280, 800]] as const) {
        await page.emulateMedia({ colorScheme: scheme });
        await page.setViewportSize({ width: w, height: h });
        await page.waitForTimeout(350);
        await shot(`${name}-${w}-${scheme}`);
      }
      await page.emulateMedia({ colorScheme: "light" });
      await page.setViewportSize({ width: 360, height: 800 });
    };
    await page.waitForTimeout(2500);
    await shot("start");
    const agree = page.getByRole("button", { name: /agree|accept/i });
    // Counting doesn't wait, so the button has to be there by now; without one the step is
    // skipped.
    if (await agree.count()) await agree.first().click();
    await page.getByRole("button", { name: "Proxy" }).first().click();
    await page.getByText("proxy-one").waitFor();
    await page.waitForTimeout(1000);
    await both("list");
    await page.getByText("proxy-one").click();
    await page.waitForTimeout(800);
    await shot("chosen");
    await page.getByRole("button", { name: "Edit proxy" }).click();
    await page.waitForTimeout(500);
    await both("edit");
    await page.getByRole("button", { name: "Delete proxy" }).click();
    await page.waitForTimeout(500);
    await shot("delete");
    // Names match by substring unless exact, so "Delete" would also fit "Delete proxy".
    await page.getByRole("button", { name: "Delete", exact: true }).click();
    await page.waitForTimeout(900);
    await shot("deleted");
    await page.getByRole("button", { name: "Add proxy" }).click();
    await page.waitForTimeout(500);
    await shot("add");
    await page.keyboard.press("Escape");
    await page.waitForTimeout(400);
    await page.getByRole("button", { name: "Network rescue" }).click();
    // Three pictures of one process, at roughly 150, 650 and 4150 milliseconds after the click,
    // plus the time the shots take.
    await page.waitForTimeout(150);
    await shot("rescue0");
    await page.waitForTimeout(500);
    await shot("rescue1");
    await page.waitForTimeout(3500);
    await shot("rescue2");
  } finally {
    await browser.close();
    await host.stop();
    server.close();
  }
}, 120000);
