/*
 * Feeds canned answers and rejections through a stubbed `send` to see what `json` returns and with
 * which kind `text` fails.
 */
import { expect, it, test } from "vitest";
import { WebServices } from "./WebServices.ts";

const request = { door: "summaries", url: "https://service.test", maxBytes: 1000 } as const;

it.each<[string, number, string, object]>([
  ["a success", 200, ' {"a":1}', { a: 1 }],
  ["a refusal, with the service's words", 403, '{"error":"no"}', { kind: "refused", status: 403 }],
  ["a network's login page", 200, "\n<!DOCTYPE html><html>Log in</html>", { kind: "unreadable" }],
  ["something else than an object", 200, "[1]", { kind: "unreadable" }],
  ["nothing", 200, "", { kind: "unreadable" }],
])("takes %s for what it is", async (_, status, body, result) => {
  // One stub serves successes and refusals alike: a status such as 403 still resolves, as only a
  // missing answer rejects.
  const web = new WebServices(async () => ({ status, bytes: new TextEncoder().encode(body) }));
  // Catching turns a failure into a value, so one column can hold either the object or the
  // failure's fields.
  expect(await web.json(request).catch((failure) => failure)).toMatchObject(result);
});

// The kind hangs on how the message begins; the third has neither known beginning and so counts as
// unreachable.
test.each([
  ["No answer from service.test within 30 s", "late"],
  ["The answer is larger than 1000 bytes", "unreadable"],
  ["connect ECONNREFUSED", "unreachable"],
])("%s: %s", async (message, kind) => {
  const web = new WebServices(() => Promise.reject(new Error(message)));
  await expect(web.text(request)).rejects.toMatchObject({ kind });
});
