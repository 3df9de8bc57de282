/*
 * Runs the program's account over the real library, again and again on the same directory. The
 * constructor stores a session there, so the library finds itself signed in. After that `start`
 * and `end` take turns, each `start` replacing `client` and `account`, and `dispose` closes the
 * library and removes the directory for good.
 */
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { importSessionString } from "../../../host/tdlib/sessionStrings.ts";
import { encodeSessionString } from "../../../protocol/sessionString.ts";
import { openTestAccounts } from "../../../src/app/testing/openTestAccounts.ts";
import type { Account } from "../../../src/models/Account.ts";
import { installPlatform } from "../../../src/platform/Platform.ts";
import type { Preferences } from "../../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../../src/tdlib/TdClient.ts";
import { OwnNetwork } from "../../telegram/line/OwnNetwork.ts";
import type { TelegramAccount } from "../../telegram/TelegramAccount.ts";
import { LibraryBindings } from "../LibraryBindings.ts";

/** The program's own models over the real library, without a page. What they and the library keep outlives a run. */
export class LibraryProgram {
  private readonly directory = mkdtempSync(join(tmpdir(), "zelk-counts-"));
  private preferences: Preferences | undefined;
  private library!: LibraryBindings;
  client!: TdClient;
  account!: Account;

  constructor(private readonly telegram: TelegramAccount) {
    // The key comes from the simulated account, which thereby knows this device.
    const session = {
      dcId: 2,
      apiId: 12345,
      userId: telegram.me,
      authKey: telegram.addDevice(),
      isBot: false,
    };
    // The directory has to exist before the session is written into it, and both before the
    // library first starts.
    mkdirSync(`${this.directory}/tdlib`);
    importSessionString(encodeSessionString(session), `${this.directory}/tdlib/td.binlog`);
  }

  async start(): Promise<void> {
    // Undefined only in the first run, which also decides below whether the proxy is added.
    const stored = this.preferences;
    // An earlier run may still write into its own.
    const preferences = Object.fromEntries(stored?.keys().map((key) => [key, stored.get(key)!]) ?? []);
    const platform = createTestPlatform({ preferences });
    Object.assign(platform.files, { applicationSupportDirectory: this.directory });
    installPlatform(platform);
    // Kept for the next run, which copies its values.
    this.preferences = platform.preferences;
    this.library = new LibraryBindings(this.telegram.line);
    await this.library.started;
    // As a page that is gone with its library, an earlier run hears of nothing.
    const lost = new Promise<never>(() => {});
    this.client = new TdClient(Object.assign(this.library, { lost }), platform);
    const accounts = openTestAccounts(this.client);
    await this.client.start();
    this.account = accounts.active;
    // The library keeps its proxy in the directory, so later runs have it already.
    if (stored) return;
    const type = { "@type": "proxyTypeSocks5" } as const;
    const proxy = { "@type": "proxy", server: "127.0.0.1", port: OwnNetwork.proxyPort, type } as const;
    await this.client.query({ "@type": "addProxy", proxy, enable: true });
  }

  async end(): Promise<void> {
    const { library, client } = this;
    const { activeClientId } = client;
    // A closed account would be taken for one that was logged out.
    library.receive(() => {});
    library.send(activeClientId, JSON.stringify({ "@type": "close" }));
    // The library reports that it is closed once its files are written. Only then may the next run
    // open the same directory.
    await library.whenClosed(activeClientId);
    await library.close();
  }

  async dispose(): Promise<void> {
    // Closed first, since the library still has files open in the directory.
    await this.library.close();
    rmSync(this.directory, { recursive: true, force: true, maxRetries: 5 });
  }
}
