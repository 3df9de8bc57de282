import type { OptionValue } from "../../protocol/generated/td.ts";
import { addSleep } from "../base/passedTime.ts";
import type { TdAccount } from "./TdAccount.ts";

/** TDLib tells whole seconds, and may be heard late. */
const tolerance = 2;

/** Tells the time as Telegram dates messages: the machine's own clock may be wrong, or be set at any moment. */
export class TelegramClock {
  /** How many seconds it is ahead of the machine's. */
  private lead = 0;
  private start = pageStart();

  constructor(private readonly td: Pick<TdAccount, "ask" | "updates">) {
    td.updates.listen((update) => {
      if (update["@type"] === "updateOption" && update.name === "unix_time") this.learn(update.value);
      else if (
        update["@type"] === "updateConnectionState" &&
        update.state["@type"] === "connectionStateReady"
      )
        void this.renew();
    });
  }

  /** In seconds since 1970. */
  get now(): number {
    return Math.floor(this.milliseconds / 1000);
  }

  get milliseconds(): number {
    this.followMachine();
    return Date.now() + this.lead * 1000;
  }

  /** TDLib says nothing when the machine's clock is set. */
  private followMachine(): void {
    const jump = pageStart() - this.start;
    if (Math.abs(jump) <= tolerance) return;
    this.start += jump;
    // It also leaps ahead when the machine wakes up, and is right then.
    this.lead = jump > 0 ? 0 : this.lead - jump;
    void this.renew();
  }

  private async renew(): Promise<void> {
    const start = pageStart();
    const value = await this.td.ask({ "@type": "getOption", name: "unix_time" });
    // The machine may have slept before the answer came.
    if (Math.abs(pageStart() - start) > tolerance) await this.renew();
    else this.learn(value);
  }

  private learn(value: OptionValue | undefined): void {
    if (value?.["@type"] !== "optionValueInteger") return;
    const lead = Number(value.value) - machineTime();
    this.lead = Math.abs(lead) > tolerance ? lead : 0;
    this.start = pageStart();
    noticeSleep(Number(value.value));
  }
}

const machineTime = () => Math.floor(Date.now() / 1000);

/** What the latest answer to any account said: when the page began, by both clocks. */
let told: { readonly telegram: number; readonly machine: number } | undefined;

/** When the machine wakes up, both have gone on without the page. A clock that is set leaps alone. */
function noticeSleep(telegramTime: number): void {
  const now = { telegram: telegramTime - performance.now() / 1000, machine: pageStart() };
  const slept = told ? Math.min(now.telegram - told.telegram, now.machine - told.machine) : 0;
  told = now;
  if (slept > tolerance) addSleep(slept * 1000);
}

/** When the page began, by the machine's present clock: it changes when that is set, and when the machine sleeps. */
const pageStart = () => Math.round((Date.now() - performance.now()) / 1000);
