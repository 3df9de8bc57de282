import { afterEach, expect, test, vi } from "vitest";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { browserStorage } from "../support/browserStorage.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

afterEach(() => vi.unstubAllGlobals());

test("a text that was sent into a library that died is a draft in the next run, formatting and all", async () => {
  vi.stubGlobal("localStorage", browserStorage());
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

test("a page that ends before the chat has told its draft still keeps what was typed, behind that draft", async () => {
  vi.stubGlobal("localStorage", browserStorage());
  const listeners: (() => void)[] = [];
  const addEventListener = (name: string, listener: () => void) =>
    name === "pagehide" && listeners.push(listener);
  vi.stubGlobal("addEventListener", addEventListener);
  vi.stubGlobal("removeEventListener", () => {});
  const account = await SimulatedAccount.start();
  const first = await account.open("Oscar Nyström");
  first.setDraft("Known", []);
  first.onDisappear();
  first.dispose();
  await quiet();
  listeners.length = 0;
  const early = account.model("Oscar Nyström");
  early.onAppear();
  early.setDraft("Early", []);
  for (const leave of listeners) leave();
  // Nothing more comes from a page that is gone.
  early.dispose();
  account.tell({
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": "authorizationStateReady" },
  });
  await quiet();
  expect((await account.open("Oscar Nyström")).draftText).toBe("Known\nEarly");
  expect(Object.keys(localStorage)).toEqual([]);
  account.close();
});
