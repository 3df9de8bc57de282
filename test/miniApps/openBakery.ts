import type { BrowserContextOptions, Page } from "playwright-core";
import { openPage } from "../support/openPage.ts";
import type { HostRun } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";

export interface Opening {
  /** The PIN is 1234. */
  readonly hasLock?: boolean;
  readonly simulator?: Readonly<Record<string, unknown>>;
  /** In place of the shop's own. */
  readonly script?: string;
  readonly browser?: BrowserContextOptions;
}

export interface Bakery {
  readonly page: Page;
  readonly press: (name: string | RegExp) => Promise<void>;
  readonly close: () => Promise<void>;
}

/** The bakery's chat, in the program as it runs with its host. */
export async function openBakery({ hasLock, simulator, script, browser }: Opening = {}): Promise<Bakery> {
  const lock = hasLock ? { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": pin1234 } : {};
  const host: HostRun = await runSetUpHost(
    { "account.0.miniAppAllowed.5900000002": true, ...lock },
    { simulator },
  );
  const page = await openPage({
    locale: "en",
    viewport: { width: 390, height: 844 },
    ...browser,
  });
  if (script !== undefined)
    await page
      .context()
      .route("**/shop.js", (route) => route.fulfill({ contentType: "text/javascript", body: script }));
  await page.goto(host.address);
  if (hasLock) {
    await page.getByText("Enter PIN").waitFor();
    await page.keyboard.type("1234");
  }
  await page.getByText("Corner Bakery").first().click();
  return {
    page,
    press: (name) => page.getByRole("button", { name }).first().click(),
    close: async () => {
      await page.context().close();
      await host.stop();
    },
  };
}
