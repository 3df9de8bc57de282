import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BrowserContextOptions, Page } from "playwright-core";
import { importSessionString } from "../../../host/tdlib/sessionStrings.ts";
import { encodeSessionString } from "../../../protocol/sessionString.ts";
import { openBrowser } from "../../support/openBrowser.ts";
import { type HostRun, libraryProcess, runHost } from "../../support/runHost.ts";
import { settledPreferences } from "../../support/runSetUpHost.ts";
import { OwnNetwork } from "../line/OwnNetwork.ts";
import type { Telegram } from "../Telegram.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { Somebody } from "./Somebody.ts";

const apiId = 1;
const environment = {
  ZELK_API_ID: String(apiId),
  ZELK_API_HASH: "x",
  ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true",
};

/**
 * The whole program over the real library, signed in to the small Telegram. Its data outlive a restart, and `stop` ends
 * everything.
 */
export class TelegramProgram {
  private host: HostRun | undefined;

  private constructor(
    readonly telegram: Telegram,
    private readonly network: OwnNetwork,
    private readonly data: string,
  ) {}

  /** One account for each that Telegram has; the first one is shown. */
  static async open(telegram: Telegram): Promise<TelegramProgram> {
    const data = mkdtempSync(join(tmpdir(), "zelk-real-"));
    const slots = telegram.accounts.map((_, slot) => slot);
    for (const slot of slots) {
      const folder = join(data, "support/tdlib", slot === 0 ? "" : `account-${slot}`);
      mkdirSync(folder, { recursive: true, mode: 0o700 });
      signIn(telegram.accounts[slot]!, join(folder, "td.binlog"));
    }
    const preferences = {
      ...settledPreferences,
      "kestrum.accountSlots": slots.map(String),
      "zelk.proxy.enabled": true,
      "zelk.proxy.type": "socks5",
      "zelk.proxy.server": "127.0.0.1",
      "zelk.proxy.port": OwnNetwork.proxyPort,
    };
    writeFileSync(join(data, "preferences.json"), JSON.stringify(preferences), { mode: 0o600 });
    return new TelegramProgram(telegram, await OwnNetwork.open(telegram.line), data);
  }

  /** Starts the program and opens its page; the list of chats is there. */
  async start(options?: BrowserContextOptions, prepare?: (page: Page) => unknown): Promise<Somebody> {
    this.host = await runHost({ simulator: null, data: this.data, network: this.network, environment });
    const browser = await openBrowser();
    const page = await browser.newPage({ locale: "en", ...options });
    await prepare?.(page);
    await page.goto(this.host.address);
    await page.getByRole("option").first().waitFor();
    return new Somebody(page);
  }

  /** Ends it politely, or as a crash of the machine does. */
  async end(how: "politely" | "abruptly" = "politely"): Promise<void> {
    const { host } = this;
    this.host = undefined;
    if (how === "abruptly") host?.process.kill("SIGKILL");
    await host?.stop();
  }

  /** The library alone dies, and the page loads itself anew. */
  killLibrary(): void {
    process.kill(libraryProcess(this.host!), "SIGKILL");
  }

  /** What the program's host wrote to its error output. */
  get errors(): string {
    return this.host?.errors() ?? "";
  }

  async stop(): Promise<void> {
    await this.end();
    this.network.close();
    this.telegram.line.close();
    rmSync(this.data, { recursive: true, force: true, maxRetries: 5 });
  }
}

function signIn({ me, authKey }: TelegramAccount, databaseFile: string): void {
  importSessionString(
    encodeSessionString({ dcId: 2, apiId, userId: me, authKey, isBot: false }),
    databaseFile,
  );
}
