import { afterEach, expect, test, vi } from "vitest";
import { nothingBlocked } from "../../src/app/testing/openTestAccounts.ts";
import type { MediaSendItem } from "../../src/chat/model/records/MediaSendResult.ts";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

afterEach(() => vi.unstubAllGlobals());

test("a text that was sent into a library that died is a draft in the next run, formatting and all", async () => {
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
  expect(account.kept).toEqual([]);
  account.close();
});

test("a page that ends before the chat has told its draft still keeps what was typed, behind that draft", async () => {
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
  expect(account.kept).toEqual([]);
  account.close();
});

test("a text whose chat was left before it had told its draft isn't lost with the page", async () => {
  const first = await SimulatedAccount.start();
  const model = first.model("Oscar Nyström");
  model.onAppear();
  model.setDraft("Early", []);
  model.onDisappear();
  model.dispose();
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Oscar Nyström")).draftText).toBe("Early");
  expect(second.kept).toEqual([]);
  second.close();
});

test("photos that a page was still preparing when it ended wait in the next one, with their caption", async () => {
  const first = await SimulatedAccount.start();
  const services = {
    ghostMode: { suppressReadReceipts: false },
    keywordBlocker: nothingBlocked,
    prepareLocalMedia: () => new Promise<never>(() => {}),
  };
  const model = await first.open("Oscar Nyström", { services });
  const items = ["/a.jpg", "/b.jpg"].map((path) => ({ path, kind: "photo" as const }));
  void model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "compressed" });
  await quiet();
  first.close();

  const second = await SimulatedAccount.start({}, first);
  for (const { path } of items) await second.files.write(path, new Uint8Array([1]));
  const prepared: string[] = [];
  const prepareLocalMedia = async ({ path, kind }: MediaSendItem) => {
    prepared.push(path);
    return { path, kind };
  };
  const next = await second.open("Oscar Nyström", { services: { ...services, prepareLocalMedia } });
  expect(next.messages.slice(-2)).toMatchObject([{ text: "Look", isFailed: true }, { isFailed: true }]);
  await next.retryMessage(next.messages.at(-1)!.id);
  await quiet();
  expect(prepared).toEqual(["/a.jpg", "/b.jpg"]);
  expect(second.sent("sendMessageAlbum")).toHaveLength(1);
  expect(second.kept).toEqual([]);
  second.close();
});

test("what was written behind photos that are being prepared is saved when the page ends, though its chat is closed", async () => {
  const page = new EventTarget();
  vi.stubGlobal("addEventListener", page.addEventListener.bind(page));
  vi.stubGlobal("removeEventListener", page.removeEventListener.bind(page));
  const account = await SimulatedAccount.start();
  const services = {
    ghostMode: { suppressReadReceipts: false },
    keywordBlocker: nothingBlocked,
    prepareLocalMedia: () => new Promise<never>(() => {}),
  };
  const model = await account.open("Oscar Nyström", { services });
  const items = [{ path: "/a.jpg", kind: "photo" as const }];
  void model.sendMediaBundle({ items, caption: "", sendAsFile: false, quality: "compressed" });
  void model.sendFormatted("Sent", []);
  model.setDraft("Begun", []);
  model.onDisappear();
  model.dispose();
  page.dispatchEvent(new Event("pagehide"));
  await quiet();
  const kept = account.sent("setChatDraftMessage").at(-1);
  expect(JSON.stringify(kept)).toMatch(/Sent.*Begun|Begun.*Sent/);
  account.close();
});
