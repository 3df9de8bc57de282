import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { HttpRequest } from "../platform/Platform.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { AccountBackupService } from "./AccountBackupService.ts";
import { AuthManager } from "./AuthManager.ts";
import { ReviewLoginCodeService } from "./ReviewLoginCodeService.ts";

vi.mock("../base/debugLog.ts", () => ({ debugLog: () => {} }));

const relay = "https://relay.example/";
/** SHA-256 of "123". */
const digest = "A665A45920422F9D417E4867EFDC4FB8A04A1F3FFF1FA07E998E86F7F7A27AE3";
const answer = (status: number, body: unknown = {}) => ({
  status,
  bytes: new TextEncoder().encode(JSON.stringify(body)),
});

let relayAnswers: ReturnType<typeof answer>[];
let asked: HttpRequest[];

async function open(reviewRelay: string) {
  relayAnswers = [];
  asked = [];
  const { client, library, platform } = await startTestClient({
    settings: { reviewRelay, reviewPhonePrefix: "58206" },
    http: (request) => {
      asked.push(request);
      return relayAnswers.shift() ?? answer(404);
    },
  });
  const backups = new AccountBackupService(client, platform);
  const reviewCodes = new ReviewLoginCodeService(platform.http, platform.settings);
  const auth = new AuthManager({
    client,
    backups,
    reviewCodes,
    preferences: platform.preferences,
    hasBuildCredentials: true,
  });
  await auth.start();
  library.answer("setAuthenticationPhoneNumber", { "@type": "ok" });
  library.answer("checkAuthenticationCode", { "@type": "ok" });
  return { auth, library, backups };
}

it.each([
  [relay, "+58 206 1", "relay"],
  [relay, "+1 555 0100", "telegram"],
  [`${relay}//`, "58206", "relay"],
  [`${relay}|${digest}`, "58206", "relay"],
  [`${relay}|${digest.slice(1)}`, "58206", "telegram"],
  [`${relay}|`, "58206", "telegram"],
  ["http://relay.example", "58206", "telegram"],
  ["", "58206", "telegram"],
])("with the relay %j, %s is checked by the %s", async (setting, phone, by) => {
  const { auth, library } = await open(setting);
  await auth.submitPhone(phone);
  expect(library.requests("setAuthenticationPhoneNumber")).toHaveLength(by === "telegram" ? 1 : 0);
  expect(auth.step.kind).toBe(by === "telegram" ? "initializing" : "waitCode");
});

describe("a reviewer's code", () => {
  it.each([
    [answer(403), "Incorrect verification code"],
    [answer(200, { session_string: " " }), "Incorrect verification code"],
    [answer(500), "The server sent an invalid response"],
    [answer(200, { session_string: "AAAA" }), "This session string is incomplete or damaged"],
  ])("is refused: %#", async (reply, text) => {
    const { auth } = await open(relay);
    await auth.submitPhone("58 206 7");
    relayAnswers = [reply];
    await auth.submitCode(" 123 ");
    expect(auth).toMatchObject({ errorText: text, busy: false });
    expect(asked[0]).toMatchObject({
      url: "https://relay.example/session",
      body: '{"phone_number":"+582067","otp":"123"}',
      bearer: "reviewRelay",
    });
  });

  it("signs in with the session that it is exchanged for", async () => {
    const { auth, library, backups } = await open(relay);
    const restore = vi.spyOn(backups, "restoreSessionString").mockResolvedValue(0);
    library.answer("getAuthorizationState", { "@type": "authorizationStateReady" });
    await auth.submitPhone("58206");
    relayAnswers = [answer(200, { session_string: " session " })];
    await auth.submitCode("1");
    expect(restore).toHaveBeenCalledWith("session");
    expect(auth.step.kind).toBe("ready");
  });
});

describe("the one phone whose codes the relay gets", () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it("is signed in as soon as a code is there", async () => {
    const { auth, library } = await open(`${relay}|${digest}`);
    await auth.submitPhone("+1-23");
    relayAnswers = [answer(404), answer(200, { code: "12" }), answer(200, { code: "1234" })];
    library.push({
      "@type": "updateAuthorizationState",
      authorization_state: { "@type": "authorizationStateWaitCode" },
    });
    expect(auth.fetchingReviewCode).toBe(true);
    await vi.advanceTimersByTimeAsync(6_000);
    expect(library.requests("checkAuthenticationCode")).toMatchObject([{ code: "1234" }]);
    expect(auth.fetchingReviewCode).toBe(false);
  });

  it("can be given up while the relay has no code", async () => {
    const { auth, library } = await open(`${relay}|${digest}`);
    await auth.submitPhone("123");
    library.push({
      "@type": "updateAuthorizationState",
      authorization_state: { "@type": "authorizationStateWaitCode" },
    });
    auth.preparePhoneReentry();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(asked).toHaveLength(1);
  });
});
