import { debugLog } from "../base/debugLog.ts";
import { withTimeout } from "../base/timing.ts";
import type { AdProvider } from "./AdProvider.ts";

const longestConsent = 8000;

/** Starts the provider of ads once the user has agreed to them. Without a clear yes there are none. */
export class AdStart {
  private state: "off" | "refused" | "ready" | "failed" = "off";
  private running: Promise<void> | undefined;
  /** The question may be on screen for longer than anybody waits for it. */
  private question: Promise<void> | undefined;

  constructor(private readonly provider: AdProvider) {}

  get isReady(): boolean {
    return this.state === "ready";
  }

  /** Never fails; `isReady` tells what came of it. */
  run(): Promise<void> {
    this.running ??= this.attempt().finally(() => {
      this.running = undefined;
    });
    return this.running;
  }

  /** Lets the next run ask again. */
  reconsider(): void {
    if (this.state === "refused") this.state = "off";
  }

  private async attempt(): Promise<void> {
    if (this.state !== "off") return;
    if (!(await this.hasConsent())) {
      this.state = "refused";
      return;
    }
    try {
      await this.provider.start();
      this.state = "ready";
    } catch (error) {
      debugLog(`Ads can't start: ${error}`);
      this.state = "failed";
    }
  }

  private async hasConsent(): Promise<boolean> {
    this.question ??= this.ask();
    try {
      await withTimeout(this.question, longestConsent, "The question for consent to ads is still open");
    } catch (error) {
      // An answer from before may hold.
      debugLog(`${error}`);
    }
    try {
      return await this.provider.isAllowed();
    } catch (error) {
      debugLog(`Nobody knows whether ads are allowed: ${error}`);
      return false;
    }
  }

  private async ask(): Promise<void> {
    try {
      await this.provider.gatherConsent();
    } finally {
      this.question = undefined;
      // A late answer counts, too.
      this.reconsider();
    }
  }
}
