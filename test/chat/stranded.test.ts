import { afterEach, expect, test, vi } from "vitest";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

afterEach(() => vi.unstubAllGlobals());

/** As a browser's storage: methods that aren't among its keys. */
function storage(): object {
  return Object.create({
    getItem(this: Record<string, string>, key: string) {
      return this[key];
    },
    setItem(this: Record<string, string>, key: string, value: string) {
      this[key] = value;
    },
    removeItem(this: Record<string, string>, key: string) {
      delete this[key];
    },
  });
}

test("a text that was sent into a library that died is a draft in the next run, formatting and all", async () => {
  vi.stubGlobal("localStorage", storage());
  const account = await SimulatedAccount.start();
  const model = await account.open("Oscar Nyström");
  const ask = account.client.queryTo;
  account.client.queryTo = () => Promise.reject(new TdLostError("gone"));
  const entities = [
    {
      "@type": "textEntity",
      offset: 0,
      length: 2,
      type: { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: 2n ** 60n + 1n },
    },
  ] as const;
  model.sendFormatted("🙂 On my way", entities);
  await settled(model, () => model.draft.text !== "");
  model.onDisappear();
  await quiet();

  account.client.queryTo = ask;
  account.tell({
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": "authorizationStateReady" },
  });
  await quiet();
  const next = await account.open("Oscar Nyström");
  expect(next.draft).toEqual({ text: "🙂 On my way", entities });
  expect(Object.keys(localStorage)).toEqual([]);
  account.close();
});
