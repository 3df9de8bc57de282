import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { startApp } from "../../src/app/startApp.tsx";
import { appNavigator } from "../../src/navigation/Navigator.ts";
import type { PageName, Pages } from "../../src/navigation/Pages.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import type { PreferenceValue } from "../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import type { TdFunctionName, TdObject } from "../../src/tdlib/TdObject.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";

export interface StartOptions {
  readonly simulator?: SimulatorOptions;
  readonly preferences?: Readonly<Record<string, PreferenceValue>>;
  /** Requests that Telegram turns down from the start, with its words. */
  readonly refused?: Partial<Record<TdFunctionName, string>>;
}

let client: TdClient;

/** The whole program in a page of its own, over a simulated account. */
const program = {
  results: [] as unknown[],

  async start({ simulator = {}, preferences, refused = {} }: StartOptions = {}): Promise<void> {
    const platform = createTestPlatform({
      preferences: { "zelk.terms.accepted.v2": true, ...preferences },
      settings: { allowBuiltInCredentials: true },
    });
    installPlatform(platform);
    client = new TdClient(new SimulatedBindings(simulator), platform);
    for (const [type, message] of Object.entries(refused)) program.refuse(type as TdFunctionName, message);
    await startApp(document.getElementById("root")!, client);
  },

  /** Opens a page over everything; its result joins `results`. */
  open<K extends PageName>(name: K, input: Pages[K]["input"]): void {
    void appNavigator.push(name, input).then((result) => program.results.push(result));
  },

  /** Telegram says no to every such request from now on. */
  refuse(type: TdFunctionName, message: string): void {
    const query = client.queryTo.bind(client);
    client.queryTo = (request, clientId) =>
      request["@type"] === type ? Promise.reject(new TdError(400, message)) : query(request, clientId);
  },

  /** The active account's subscribers hear of it as if TDLib had told. */
  tell: (update: TdObject) => client.tellLocally(update as TdUpdate),
};
export type Program = typeof program;

Object.assign(window, { program });
