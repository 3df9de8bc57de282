import type { OptionValue } from "../../protocol/generated/td.ts";
import type { TdAccount } from "./TdAccount.ts";

/** TDLib tells whole seconds, and may be heard late. */
const tolerance = 2;

/** Tells the time as Telegram dates messages: the machine's own clock may be wrong. */
export class TelegramClock {
  /** How many seconds it is ahead of the machine's. */
  private lead = 0;

  constructor(td: Pick<TdAccount, "ask" | "updates">) {
    td.updates.listen((update) => {
      if (update["@type"] === "updateOption" && update.name === "unix_time") this.learn(update.value);
      // The machine's clock may have been put right, of which TDLib says nothing.
      else if (
        update["@type"] === "updateConnectionState" &&
        update.state["@type"] === "connectionStateReady"
      )
        void td.ask({ "@type": "getOption", name: "unix_time" }).then((value) => this.learn(value));
    });
  }

  /** In seconds since 1970. */
  get now(): number {
    return machineTime() + this.lead;
  }

  private learn(value: OptionValue | undefined): void {
    if (value?.["@type"] !== "optionValueInteger") return;
    const lead = Number(value.value) - machineTime();
    this.lead = Math.abs(lead) > tolerance ? lead : 0;
  }
}

const machineTime = () => Math.floor(Date.now() / 1000);
