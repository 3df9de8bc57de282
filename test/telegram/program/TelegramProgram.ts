import { once } from "node:events";
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join, relative } from "node:path";
import type { BrowserContext } from "playwright-core";
import { expect } from "vitest";
import { importSessionString } from "../../../host/tdlib/sessionStrings.ts";
import { encodeSessionString } from "../../../protocol/sessionString.ts";
import { sha256Hex } from "../../../src/base/sha256Hex.ts";
import type { OwnBrowser } from "../../support/OwnBrowser.ts";
import { openPage } from "../../support/openPage.ts";
import { type HostRun, libraryProcess, runHost } from "../../support/runHost.ts";
import { settledPreferences } from "../../support/runSetUpHost.ts";
import { OwnNetwork } from "../line/OwnNetwork.ts";
import type { Telegram } from "../Telegram.ts";
import { Web } from "../web/Web.ts";
import { Desktop } from "./Desktop.ts";
import { Somebody } from "./Somebody.ts";

const apiId = 1;
const environment = {
  ZELK_API_ID: String(apiId),
  ZELK_API_HASH: "x",
  ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true",
  ...Web.environment,
};

type BrowserStorage = Awaited<ReturnType<BrowserContext["storageState"]>>["origins"];

/** The whole program over the real library, signed in to the small Telegram. Its data outlive a restart. */
export class TelegramProgram {
  /** Who sits before it. */
  readonly user = new Somebody();
  /** What it finds in the web. */
  readonly web = new Web();
  /** So many milliseconds more it takes until something is safely on the disk. */
  diskMs = 0;
  /** Listeners stand behind every other name and address: `heard` has who was asked there. */
  hasListeners = false;
  /** When the library took the drafts, by their words: what waited for a line is younger for Telegram. */
  readonly draftDates = new Map<string, number>();
  private home: Home | undefined;
  private host: HostRun | undefined;
  /** What pages left in the browser when they were closed. */
  private storage: BrowserStorage = [];
  /** As the library last told the page. */
  private connection = "";

  constructor(
    readonly telegram: Telegram,
    /** Where its page is shown; otherwise in the one that the tests share. */
    readonly browser?: OwnBrowser,
    private readonly environment: Readonly<Record<string, string>> = {},
  ) {}

  /** Starts the program and opens its page; the list of chats is there. */
  async start(): Promise<Somebody> {
    this.home ??= await this.moveIn();
    this.host = await runHost({
      simulator: null,
      ...this.home,
      environment: { ...environment, ...this.home.desktop.environment, ...this.environment },
      diskMs: this.diskMs,
    });
    const storageState = { cookies: [], origins: this.storage };
    const page = await (this.browser?.open() ?? openPage({ locale: "en", storageState }));
    page.on("websocket", (socket) =>
      socket.on("framereceived", ({ payload }) => {
        this.connection =
          String(payload)
            .match(/connectionState\w+/g)
            ?.at(-1) ?? this.connection;
        const drafts = /"draftMessage","date":(\d+).*?"text":("(?:\\.|[^"\\])*")/g;
        for (const [, date, words] of String(payload).matchAll(drafts))
          this.draftDates.set(JSON.parse(words!), Number(date));
      }),
    );
    await page.goto(this.host.address);
    this.user.page = page;
    await this.user.comeIn();
    return this.user;
  }

  private async moveIn(): Promise<Home> {
    const home = await signIn(this.telegram, this.user.pin, this.hasListeners);
    await this.web.listen(home.network.webSocket);
    return home;
  }

  /** The host's; the library's process is its child. */
  get pid(): number {
    return this.host!.process.pid!;
  }

  /** What it had other programs open: paths of files, and addresses. */
  get opened(): readonly string[] {
    return this.home!.desktop.opened;
  }

  /** Whom it asked past Telegram's proxy and the services of its web, such as "example.org:443". */
  get heard(): readonly string[] {
    return this.home!.network.heard;
  }

  /** Paths of the pictures that it saved among its user's own. */
  get savedPictures(): readonly string[] {
    return this.home!.desktop.savedPictures;
  }

  /** There is no line until `end`, and the program knows it. */
  async enterTunnel(): Promise<{ end: () => void }> {
    const tunnel = this.telegram.line.breakDown();
    await expect.poll(() => this.connection).not.toBe("connectionStateReady");
    return tunnel;
  }

  /** Ends it politely, or as a crash of the machine does, and closes its page. */
  async end(how: "politely" | "abruptly" = "politely"): Promise<void> {
    const { host } = this;
    this.host = undefined;
    if (how === "abruptly") host?.process.kill("SIGKILL");
    if (this.browser) await this.browser[how === "politely" ? "close" : "kill"]();
    else await this.closePage(how);
    await host?.stop();
  }

  private async closePage(how: "politely" | "abruptly"): Promise<void> {
    const { page } = this.user;
    const context = page?.context();
    if (how === "politely" && !page?.isClosed()) {
      await page?.close();
      this.storage = (await context?.storageState())?.origins ?? [];
    }
    await context?.close();
  }

  /** From the next run on it has a copy of its folder, which may be taken while it runs. Gives the path of the old one. */
  moveHouse(): string {
    const { data, ...home } = this.home!;
    const copy = mkdtempSync(join(tmpdir(), "zelk-moved-"));
    cpSync(data, copy, { recursive: true, verbatimSymlinks: true });
    this.home = { ...home, data: copy };
    return data;
  }

  /** Between two runs, the disk loses what the library had stored of chats and messages. */
  damageDatabase(): void {
    writeFileSync(join(this.home!.data, "support/tdlib/db.sqlite"), "nothing that makes sense".repeat(1000));
  }

  /** The host alone ends, before its page. */
  async endHost(signal: "SIGTERM" | "SIGKILL"): Promise<void> {
    const { process } = this.host!;
    const ended = once(process, "exit");
    process.kill(signal);
    await ended;
  }

  /** The library alone dies, and the page loads itself anew. */
  async killLibrary(options?: { readonly timeout: number }): Promise<void> {
    const reload = this.user.page.waitForEvent("domcontentloaded", options);
    process.kill(libraryProcess(this.host!), "SIGKILL");
    await reload;
  }

  /** The library stands still until `wake`, as with the whole machine. */
  sleep(): { wake: () => void } {
    const library = libraryProcess(this.host!);
    process.kill(library, "SIGSTOP");
    return { wake: () => process.kill(library, "SIGCONT") };
  }

  /** As they are on the disk. */
  get preferences(): string {
    return readFileSync(join(this.home!.data, "preferences.json"), "utf8");
  }

  /** Names of what it keeps only until it was sent. */
  get temporaryFiles(): readonly string[] {
    return readdirSync(join(this.home!.data, "temporary"));
  }

  /** Those of its files that have one of these words in them, or in their names. */
  filesWith(...words: string[]): readonly string[] {
    const { data } = this.home!;
    const files = readdirSync(data, { recursive: true, withFileTypes: true }).filter((one) => one.isFile());
    return files.flatMap(({ parentPath, name }) => {
      const path = join(parentPath, name);
      // Some are gone meanwhile.
      const text = existsSync(path) ? `${name} ${readFileSync(path, "latin1")}` : "";
      return words.some((word) => text.includes(word)) ? [relative(data, path)] : [];
    });
  }

  /** What the program's host wrote to its error output. */
  get errors(): string {
    return this.host?.errors() ?? "";
  }

  /** Ends everything, Telegram too. */
  async stop(): Promise<void> {
    await this.end();
    await this.browser?.dispose();
    this.home?.network.close();
    this.web.close();
    this.telegram.line.close();
    if (this.home) rmSync(this.home.data, { recursive: true, force: true, maxRetries: 5 });
  }
}

interface Home {
  readonly data: string;
  readonly network: OwnNetwork;
  readonly desktop: Desktop;
}

/** On a device of its own: one account for each that Telegram has; the first one is shown. */
async function signIn(
  { accounts, line }: Telegram,
  pin: string | undefined,
  hasListeners: boolean,
): Promise<Home> {
  const data = mkdtempSync(join(tmpdir(), "zelk-real-"));
  for (const [slot, account] of accounts.entries()) {
    const folder = join(data, "support/tdlib", slot === 0 ? "" : `account-${slot}`);
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const authKey = account.addDevice();
    const session = encodeSessionString({ dcId: 2, apiId, userId: account.me, authKey, isBot: false });
    importSessionString(session, join(folder, "td.binlog"));
  }
  const preferences = {
    ...settledPreferences,
    "kestrum.accountSlots": accounts.map((_, slot) => String(slot)),
    ...(pin && { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": sha256Hex(pin) }),
    "zelk.proxy.enabled": true,
    "zelk.proxy.type": "socks5",
    "zelk.proxy.server": "127.0.0.1",
    "zelk.proxy.port": OwnNetwork.proxyPort,
  };
  writeFileSync(join(data, "preferences.json"), JSON.stringify(preferences), { mode: 0o600 });
  return {
    data,
    network: await OwnNetwork.open(line, hasListeners),
    desktop: new Desktop(join(data, "desktop")),
  };
}
