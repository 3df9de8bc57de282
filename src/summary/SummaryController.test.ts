import { afterEach, beforeEach, expect, it, test, vi } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { SummaryController } from "./SummaryController.ts";
import { SummaryResult } from "./SummaryResult.ts";

const own = "https://summary.test/v1";

function start(stored: Record<string, string | boolean> = {}, hasKey = true) {
  const preferences = new SnapshotPreferences(stored);
  const services = { preferences, settings: { summaryUrl: own }, http: { hasBearer: () => hasKey } };
  return { preferences, summaries: new SummaryController(services) };
}

test.each([
  [{}, { bearer: "summary" }, true],
  [{ "summary.apiKey": "  " }, { bearer: "summary" }, true],
  [{ "summary.baseUrl": "https://elsewhere.test/v1" }, null, true],
  [{ "summary.baseUrl": "file:///v1" }, null, false],
  [{ "summary.baseUrl": "https://elsewhere.test/v1", "summary.apiKey": " k " }, { apiKey: "k" }, true],
  [{ "summary.enabled": false }, { bearer: "summary" }, false],
])("with %o the service gets %o", (stored, authorization, isConfigured) => {
  const { summaries } = start(stored);
  expect([summaries.authorization, summaries.isConfigured]).toEqual([authorization, isConfigured]);
});

it("tidies what is typed, and returns to the defaults for nothing", () => {
  const { summaries, preferences } = start({ "summary.enabled": false });
  summaries.baseUrl = " https://a.test/v1// ";
  summaries.apiKey = " key ";
  expect([summaries.baseUrl, summaries.apiKey, summaries.enabled]).toEqual([
    "https://a.test/v1",
    "key",
    true,
  ]);
  summaries.baseUrl = "";
  summaries.model = "";
  summaries.apiKey = "";
  expect([summaries.baseUrl, preferences.get("summary.model")]).toEqual([own, "gemma4"]);
  expect(preferences.containsKey("summary.apiKey")).toBe(false);
});

it("takes the user's key to no other address, and has it again where it belongs", () => {
  const { summaries, preferences } = start();
  summaries.baseUrl = "https://a.test/v1";
  summaries.apiKey = "mine";
  summaries.baseUrl = "https://b.test/v1";
  const stored = Object.fromEntries(
    preferences.keys().map((key) => [key, preferences.getString(key) ?? true]),
  );
  for (const model of [summaries, start(stored).summaries]) {
    expect([model.apiKey, model.authorization]).toEqual([null, null]);
    model.baseUrl = "https://a.test/v1";
    expect(model.authorization).toEqual({ apiKey: "mine" });
  }
});

const source = { slot: 0, chatId: -100, anchorMessageId: 41, range: "hours24" } as const;

beforeEach(() => void vi.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => void vi.useRealTimers());

it("keeps the latest summaries over a restart, each for six hours", () => {
  const { summaries, preferences } = start();
  for (let id = 1; id <= 41; id++) {
    summaries.putCache({ ...source, anchorMessageId: id }, new SummaryResult({ title: `Title ${id}` }));
    vi.advanceTimersByTime(1000);
  }
  const later = start({ "summary.cache.v2": preferences.getString("summary.cache.v2")! }).summaries;
  expect(later.cachedSummary({ ...source, anchorMessageId: 1 })).toBeNull();
  expect(later.cachedSummary({ ...source, slot: 1 })).toBeNull();
  vi.advanceTimersByTime(6 * 3600 * 1000 - 1000);
  expect(later.cachedSummary(source)?.title).toBe("Title 41");
  vi.advanceTimersByTime(1001);
  expect(later.cachedSummary(source)).toBeNull();
});

it("reads what an older version cached, and survives a damaged cache", () => {
  const first = { slot: 0, chatId: 1, anchorMessageId: 2, range: "days7" } as const;
  const older = JSON.stringify({ "1:2:days7": { text: "Title: Old", at: Date.now() }, "1:3:days7": null });
  expect(start({ "summary.cache": older }).summaries.cachedSummary(first)?.title).toBe("Old");
  expect(start({ "summary.cache.v2": "{" }).summaries.cachedSummary(first)).toBeNull();
});
