import { expect, test } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { WebServices } from "../platform/WebServices.ts";
import { summarize } from "./SummaryApi.ts";
import { SummaryController } from "./SummaryController.ts";

const whole = "Title: Picnic\n1. Cake\n2. Plates\n3. Blankets\nTodo: none";

function ask(status: number, body: object | string) {
  const bytes = new TextEncoder().encode(typeof body === "string" ? body : JSON.stringify(body));
  const http = new WebServices(async () => ({ status, bytes }));
  const settings = { summaryUrl: "https://summary.test/v1" };
  const summaries = new SummaryController({ preferences: new SnapshotPreferences(), settings, http });
  summaries.apiKey = "mine";
  return summarize({ chatTitle: "", rangeLabel: "", lines: ["Cake?"] }, summaries, http);
}

test.each([
  ["a text", { message: { content: whole }, finish_reason: "stop" }, 3],
  [
    "parts, with its thoughts",
    {
      message: {
        content: [
          { type: "thinking", thinking: [{ type: "text", text: "1. Hm" }] },
          { type: "text", text: whole },
        ],
      },
    },
    3,
  ],
  ["half a text", { message: { content: whole.slice(0, 32) }, finish_reason: "length" }, 1],
])("an answer comes as %s", async (_, choice, points) => {
  expect((await ask(200, { choices: [choice] })).bullets).toHaveLength(points);
});

test.each([
  [401, { error: { message: "Incorrect API key provided" } }, "wrong_key"],
  [402, { error: { message: "Insufficient Balance" } }, "no_money"],
  [429, { error: { code: "insufficient_quota", message: "You exceeded your current quota" } }, "no_money"],
  [200, { error: { code: 402, message: "Top up at https://service.example" } }, "no_money"],
  [429, { error: { message: "Rate limit reached, try again in 20 s" } }, "refused"],
  [
    429,
    { error: { message: "Rate limit reached. Try again in 20 s, or add a payment method to your account" } },
    "refused",
  ],
  [429, { error: { message: "You exceeded your current quota. Please retry in 21.5s." } }, "refused"],
  [503, "<html>Bad gateway</html>", "refused"],
  [404, { error: "model 'gemma4' not found" }, "rejected"],
  [400, { error: { message: "This model's maximum context length is 4096 tokens" } }, "rejected"],
  [200, { choices: [{ error: { code: 502, message: "Provider failed" } }] }, "refused"],
  [200, { choices: [] }, "invalid_response"],
  [200, { choices: [{ message: { content: null } }] }, "invalid_response"],
  [200, "<!doctype html><title>Sign in</title>", "invalid_response"],
])("HTTP %i with %j is %s", async (status, body, code) => {
  await expect(ask(status, body)).rejects.toMatchObject({ code });
});
