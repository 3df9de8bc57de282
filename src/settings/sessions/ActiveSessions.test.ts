import { expect, test } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { ActiveSessions } from "./ActiveSessions.ts";
import { inactivityText } from "./inactivityText.ts";

const other = (id: string) => ({ "@type": "session", id, is_current: false });
const answerWith = (...others: object[]) => ({
  "@type": "sessions",
  sessions: [{ "@type": "session", id: "1", is_current: true }, ...others],
  inactive_session_ttl_days: 183,
});
const phone = other("7300112233445566778");
const tablet = other("7300112233445566779");

test("a late answer doesn't bring an ended session back, and a failed reload takes none away", async () => {
  const { client, library } = await startTestClient();
  library
    .answer("getActiveSessions", answerWith(phone, tablet))
    .answer("terminateSession", { "@type": "ok" });
  const sessions = new ActiveSessions(client.activeAccount);
  const ids = () => sessions.others.map(({ id }) => id);
  await sessions.load();
  expect(sessions.current?.id).toBe("1");

  const late = new Deferred<TdObject>();
  library.answer("getActiveSessions", () => late.promise);
  const reloaded = sessions.load();
  await sessions.end(sessions.others[0]!);
  expect(library.requests("terminateSession")).toMatchObject([{ session_id: phone.id }]);
  late.resolve(answerWith(phone, tablet));
  await reloaded;
  expect(ids()).toEqual([tablet.id]);

  library.answer("getActiveSessions", { "@type": "error", code: 500, message: "no" });
  await expect(sessions.load()).rejects.toThrow("no");
  expect([sessions.state, ids()]).toEqual(["loaded", [tablet.id]]);
});

test("only one that is still there couldn't be ended", async () => {
  const { client, library } = await startTestClient();
  const sessions = new ActiveSessions(client.activeAccount);
  library.answer("getActiveSessions", answerWith(phone, tablet));
  await sessions.load();
  const refusal = new Deferred<TdObject>();
  library.answer("terminateSession", () => refusal.promise);
  const ended = [sessions.end(sessions.others[0]!), sessions.end(sessions.others[1]!)];
  expect(sessions.ending).toEqual(new Set([phone.id, tablet.id]));
  // Another device was quicker with the phone.
  library.answer("getActiveSessions", answerWith(tablet));
  refusal.resolve({ "@type": "error", code: 400, message: "HASH_INVALID" });
  const outcomes = (await Promise.allSettled(ended)).map(({ status }) => status);
  expect(outcomes).toEqual(["fulfilled", "rejected"]);
  expect([sessions.ending.size, sessions.others.map(({ id }) => id)]).toEqual([0, [tablet.id]]);
});

test.each([
  [7, "1 week"],
  [30, "1 month"],
  [183, "6 months"],
  [180, "6 months"],
  [365, "1 year"],
  [45, "45 days"],
])("%i days are %s", (days, text) => {
  expect(inactivityText(days)).toBe(text);
});
