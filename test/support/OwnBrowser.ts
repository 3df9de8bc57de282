import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, chromium, type Page } from "playwright-core";
import { launchOptions, pageDefaults, prepareContext } from "./openBrowser.ts";

/** A browser with a profile that outlives it, as the user's own: so it can be killed, and shows what it kept. */
export class OwnBrowser {
  private readonly profile = mkdtempSync(join(tmpdir(), "zelk-browser-"));
  private context: BrowserContext | undefined;

  constructor(private readonly environment: Readonly<Record<string, string>> = {}) {}

  async open(): Promise<Page> {
    const env = { ...process.env, ...this.environment };
    const options = { ...launchOptions, ...pageDefaults, locale: "en", env };
    this.context = await chromium.launchPersistentContext(this.profile, options);
    await prepareContext(this.context);
    return this.context.pages()[0] ?? this.context.newPage();
  }

  /** As somebody does who closes its window. */
  async close(): Promise<void> {
    const { context } = this;
    this.context = undefined;
    for (const page of context?.pages() ?? []) await page.close();
    await context?.close();
  }

  get pid(): number {
    // The oldest one; the others are its own.
    const found = execFileSync("pgrep", ["-o", "-f", `user-data-dir=${this.profile}`], { encoding: "utf8" });
    return Number(found);
  }

  /** Its page hears nothing of it. */
  async kill(): Promise<void> {
    const { context } = this;
    if (!context) return;
    this.context = undefined;
    const isGone = new Promise<void>((resolve) => context.once("close", () => resolve()));
    process.kill(this.pid, "SIGKILL");
    await isGone;
  }

  async dispose(): Promise<void> {
    await this.close();
    rmSync(this.profile, { recursive: true, force: true, maxRetries: 5 });
  }
}
