/*
 * Joins accounts, scheduler, file store and request registry into one library that takes and gives
 * JSON texts. `send` lets a request travel to the account of its client, and what is posted to the
 * host travels back to the one listener. A trip lasts `distance` on the scheduler, or a microtask
 * if that is 0, so nothing arrives within the call that sent it.
 */
import type { TdLibrary } from "../protocol/TdLibrary.ts";
import { Account, type AccountHost } from "./Account.ts";
import { MemoryFileStore } from "./core/FileStore.ts";
import { readAnswerRules } from "./core/readAnswerRules.ts";
import { Scheduler } from "./core/Scheduler.ts";
import type { Json } from "./core/schema.ts";
import { joinCalls } from "./life/joinCalls.ts";
import { execute } from "./requests/execute.ts";
import { registry } from "./requests/registry.ts";
import type { SimulatorOptions } from "./SimulatorOptions.ts";
import { SimulatedSessionStrings } from "./signIn/SimulatedSessionStrings.ts";

/** Long enough to see that something loads. */
const livelyLatency = 150;

/** A small Telegram that speaks TDLib's JSON. */
export function createSimulator(given: SimulatorOptions = {}): TdLibrary {
  const { distance = 0 } = given;
  // `given` is spread last, so a latency of its own replaces the default.
  const options = { latency: given.isLively ? livelyLatency : 0, ...given };
  const scheduler = new Scheduler();
  const accounts = new Map<number, Account>();
  let nextClientId = 1;
  let listener: ((text: string) => void) | null = null;
  let waiting: string[] = [];

  const travel = (arrive: () => void) => {
    if (distance > 0) scheduler.after(distance, arrive);
    else queueMicrotask(arrive);
  };
  const flush = () => {
    // The list is replaced before delivery, so a text posted by the listener meanwhile starts a
    // trip of its own.
    const texts = waiting;
    waiting = [];
    for (const text of texts) listener?.(text);
  };

  const host: AccountHost = {
    options,
    rules: typeof options.answers === "string" ? readAnswerRules(options.answers) : (options.answers ?? {}),
    scheduler,
    registry,
    accounts,
    store: options.files ?? new MemoryFileStore(),
    waitingForLink: (link) =>
      [...accounts.values()].find((account) => link !== "" && account.signIn?.link === link),
    post(text) {
      // Only the first text starts a trip; those posted before it arrives go along in order. The
      // check must come before the push.
      if (waiting.length === 0) travel(flush);
      waiting.push(text);
    },
    fault: options.onFault ?? throwOutside,
  };

  joinCalls(host);
  return {
    sessionStrings: new SimulatedSessionStrings(host),
    createClientId: () => nextClientId++,
    send(clientId, text) {
      if (clientId < 1 || clientId >= nextClientId) {
        const { "@extra": extra }: Json = JSON.parse(text);
        const message = "Invalid TDLib instance specified";
        host.post(JSON.stringify({ "@type": "error", code: 400, message, "@extra": extra }));
        return;
      }
      let account = accounts.get(clientId);
      // An account comes into being with the first request of its client, not with the id.
      if (!account) {
        account = new Account(clientId, host);
        accounts.set(clientId, account);
      }
      const to = account;
      travel(() => to.receive(JSON.parse(text)));
    },
    execute: (text) => execute(text, host.fault),
    onReceive(next) {
      listener = next;
    },
    close() {
      scheduler.close();
      options.calls?.close();
      listener = null;
    },
  };
}

function throwOutside(fault: string): void {
  // Thrown in a microtask, the error surfaces as uncaught and doesn't break off the code that
  // reported the fault.
  queueMicrotask(() => {
    throw new Error(`Simulator: ${fault}`);
  });
}
