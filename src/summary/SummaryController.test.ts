import { expect, it, test } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { SummaryController } from "./SummaryController.ts";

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
