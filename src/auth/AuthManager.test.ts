/*
 * Runs AuthManager over a scripted TDLib library and checks what can be read from it: the step,
 * the error text, the busy flag and the proxy offer. States reach it in two ways, pushed as
 * updates through enter or given as the reply to getAuthorizationState. The helpers share library
 * and auth, which open replaces before each test, so a test that calls open again talks to the
 * newer pair. Tests of time limits switch to fake timers only after that setup, and the real ones
 * come back after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { PreferenceValue } from "../platform/Preferences.ts";
import type { TdObject } from "../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { AccountBackupService } from "./AccountBackupService.ts";
import { AuthManager } from "./AuthManager.ts";
import { ReviewLoginCodeService } from "./ReviewLoginCodeService.ts";

// Vitest hoists this above the imports, so AuthManager, which logs each state it handles, already
// gets the silent version.
vi.mock("../base/debugLog.ts", () => ({ debugLog: () => {} }));

let library: ScriptedBindings;
let auth: AuthManager;

async function open(preferences: Record<string, PreferenceValue> = {}, hasBuildCredentials = true) {
  // Backups are off unless a caller overrides this, because a ready state makes AuthManager call
  // the backup service by itself.
  const made = await startTestClient({
    preferences: { "zelk.accountBackup.enabled": false, ...preferences },
  });
  library = made.library;
  auth = new AuthManager({
    client: made.client,
    backups: new AccountBackupService(made.client, made.platform),
    reviewCodes: new ReviewLoginCodeService(made.platform.http, made.platform.settings),
    preferences: made.platform.preferences,
    hasBuildCredentials,
  });
  // Subscribes to the updates that enter pushes. When no credentials are usable it returns before
  // that, and pushed states would reach nobody.
  await auth.start();
  return made;
}

/**
 * Callers read auth.step on the next line without awaiting, so they rely on push delivering the
 * update synchronously.
 */
const enter = (state: TdObject) =>
  library.push({ "@type": "updateAuthorizationState", authorization_state: state });
const refuse = (message: string, code = 400) => ({ "@type": "error", code, message });

beforeEach(async () => {
  await open();
});
afterEach(() => {
  vi.useRealTimers();
});

describe("steps", () => {
  const code = (type: TdObject, fields: object = {}) => ({
    "@type": "authorizationStateWaitCode",
    code_info: { "@type": "authenticationCodeInfo", phone_number: "123", type, ...fields },
  });

  // The expected steps are matched in part: a row names just the fields that matter to it. A code
  // state without code_info must still give a full step, with length 0 and method "unknown".
  it.each<[string, TdObject, object]>([
    ["phone entry", { "@type": "authorizationStateWaitPhoneNumber" }, { kind: "waitPhoneNumber" }],
    [
      "a QR link",
      { "@type": "authorizationStateWaitOtherDeviceConfirmation", link: "tg://login?token=a" },
      { kind: "waitQrCode", link: "tg://login?token=a" },
    ],
    [
      "a password without a hint",
      { "@type": "authorizationStateWaitPassword" },
      { kind: "waitPassword", hint: "" },
    ],
    [
      "a code without a description",
      { "@type": "authorizationStateWaitCode" },
      { kind: "waitCode", info: { method: "unknown", length: 0, numericOnly: true } },
    ],
    [
      "a missed call",
      code({ "@type": "authenticationCodeTypeMissedCall", phone_number_prefix: "+44", length: 4 }),
      { kind: "waitCode", info: { method: "missedCall", phoneNumberPrefix: "+44", length: 4 } },
    ],
    [
      "a word",
      code({ "@type": "authenticationCodeTypeSmsWord", first_letter: "a" }),
      { kind: "waitCode", info: { method: "sms", numericOnly: false } },
    ],
    [
      "a kind of code that is yet to come",
      code({ "@type": "authenticationCodeTypeFirebaseWeb", length: 6 }),
      { kind: "waitCode", info: { method: "firebase", length: 6 } },
    ],
    [
      "an e-mail code",
      {
        "@type": "authorizationStateWaitEmailCode",
        code_info: { "@type": "emailAddressAuthenticationCodeInfo", length: 6 },
      },
      { kind: "waitCode", info: { method: "email", length: 6, numericOnly: false } },
    ],
  ])("shows %s", (_, state, step) => {
    enter(state);
    expect(auth.step).toMatchObject(step);
  });

  it("keeps the step in states that show nothing new", () => {
    enter({ "@type": "authorizationStateWaitRegistration" });
    // Neither this state nor the unknown one after it gets as far as setStep, so the registration
    // step stays.
    enter({ "@type": "authorizationStateClosing" });
    enter({ "@type": "authorizationStateOfTomorrow" });
    expect(auth.step.kind).toBe("waitRegistration");
  });
});

describe("a failed action", () => {
  // Codes must match as a whole: PHONE_CODE_INVALID_TWICE and PHONE_NETWORK_UNKNOWN resemble known
  // ones but get the general text. Waits round up to minutes: 86 seconds is 1.43 minutes, told as
  // 2.
  it.each([
    ["PHONE_NUMBER_INVALID", "Invalid phone number format", false],
    ["PHONE_CODE_EXPIRED", "The verification code has expired. Please request a new one.", false],
    [
      "PHONE_NUMBER_APP_SIGNUP_FORBIDDEN",
      "Telegram lets new accounts be created only in its own apps.",
      false,
    ],
    ["SEND_CODE_UNAVAILABLE", "Telegram has no other way to send you a code. Try again later.", false],
    ["PHONE_CODE_INVALID_TWICE", "Telegram refused it", false],
    ["PHONE_NETWORK_UNKNOWN", "Telegram refused it", false],
    ["Too Many Requests: retry after 86", "Too many attempts. Try again in 2 minutes.", false],
    ["Proxy refused", "Connection timed out. Check your network or set up a proxy.", true],
    ["request timed out", "Connection timed out. Check your network or set up a proxy.", true],
  ])("%s is told as %s", async (message, text, isNetwork) => {
    library.answer("setAuthenticationPhoneNumber", refuse(message));
    await auth.submitPhone(" +49 1 ");
    expect(auth).toMatchObject({ errorText: text, lastErrorIsNetwork: isNetwork, busy: false });
    // Reading the proxy offer clears it, so the second call gives false even after a network
    // failure.
    expect([auth.consumeProxyGuide(), auth.consumeProxyGuide()]).toEqual([isNetwork, false]);

    library.clearSent();
    await auth.retryLastFailedAction();
    // The retry repeats the remembered number, trimmed at its ends but with the inner space kept.
    expect(library.requests("setAuthenticationPhoneNumber")).toEqual([
      { "@type": "setAuthenticationPhoneNumber", phone_number: "+49 1" },
    ]);
  });

  it("that is no beginning of a login offers no proxy and is not repeated", async () => {
    vi.useFakeTimers();
    library.answer("checkAuthenticationCode", library.never);
    const submitting = auth.submitCode("12345");
    // Reaches the 20-second limit on actions. The promise is awaited only afterwards, since with
    // fake timers and no answer it would never settle.
    await vi.advanceTimersByTimeAsync(20_000);
    await submitting;
    expect(auth).toMatchObject({ lastErrorIsNetwork: true, busy: false });
    // A code check runs as kind "other": the failure still counts as a network error, but that
    // kind neither offers the proxy nor has a branch in retryLastFailedAction.
    expect(auth.consumeProxyGuide()).toBe(false);
    library.clearSent();
    await auth.retryLastFailedAction();
    expect(library.sent).toEqual([]);
  });

  it("is forgotten when Telegram answers after all", async () => {
    library.answer("setAuthenticationPhoneNumber", refuse("Connection lost"));
    await auth.submitPhone("+491");
    // Any state that yields a step clears a network error; other errors stay until a ready step or
    // the next action.
    enter({ "@type": "authorizationStateWaitCode" });
    expect(auth).toMatchObject({ errorText: null, lastErrorIsNetwork: false });
    expect(auth.consumeProxyGuide()).toBe(false);
  });
});

it("a newer state settles a running action, whose late failure shows nothing", async () => {
  let fail = (_: TdObject) => {};
  library.answer("setAuthenticationPhoneNumber", () => new Promise((resolve) => (fail = resolve)));
  const submitting = auth.submitPhone("+491");
  // submitPhone first awaits the review check, so busy turns true only once the request is on its
  // way.
  await library.nextRequest("setAuthenticationPhoneNumber");
  expect(auth.busy).toBe(true);
  enter({ "@type": "authorizationStateWaitCode" });
  expect(auth.busy).toBe(false);
  // The pushed state has raised the action number, so run finds its own number outdated and drops
  // this error.
  fail(refuse("PHONE_NUMBER_INVALID"));
  await submitting;
  expect(auth).toMatchObject({ errorText: null, step: { kind: "waitCode" } });
});

it("takes the latest link instead of asking for another QR code, which Telegram refuses", async () => {
  enter({ "@type": "authorizationStateWaitOtherDeviceConfirmation", link: "old" });
  library.answer("getAuthorizationState", {
    "@type": "authorizationStateWaitOtherDeviceConfirmation",
    link: "new",
  });
  // With a QR step showing, this asks for the current state and handles the reply like a pushed
  // one.
  await auth.requestQrLogin();
  expect(auth.step).toEqual({ kind: "waitQrCode", link: "new" });
  expect(library.requests("requestQrCodeAuthentication")).toEqual([]);
});

describe("reading another account's state", () => {
  it("leaves the step to the newest reload or state", async () => {
    const answers: ((state: TdObject) => void)[] = [];
    library.answer("getAuthorizationState", () => new Promise((resolve) => answers.push(resolve)));
    // If the number was n, the reloads hold n+1 and n+2, and the ready state makes it n+3. Both
    // answers then come too late to change the step.
    const reloads = [auth.reloadAuthState(), auth.reloadAuthState()];
    expect(auth.step.kind).toBe("initializing");
    enter({ "@type": "authorizationStateReady" });
    for (const answer of answers) answer({ "@type": "authorizationStateWaitPhoneNumber" });
    await Promise.all(reloads);
    expect(auth.step.kind).toBe("ready");
  });

  it("ends in phone entry when no answer comes", async () => {
    vi.useFakeTimers();
    library.answer("getAuthorizationState", library.never);
    const reload = auth.reloadAuthState();
    // Matches the limit on reloads. The account has not logged out, so the timeout leads to phone
    // entry rather than to the closed step.
    await vi.advanceTimersByTimeAsync(8_000);
    await reload;
    expect(auth.step.kind).toBe("waitPhoneNumber");
  });

  it("sees an account that was logged out while another one was active", async () => {
    enter({ "@type": "authorizationStateLoggingOut" });
    enter({ "@type": "authorizationStateClosed" });
    library.answer("getAuthorizationState", refuse("Request aborted", 500));
    // The reload first sets the step to initializing, so "closed" below comes from the failed
    // request and the remembered logout, not from the earlier push.
    await auth.reloadAuthState();
    expect(auth.step.kind).toBe("closed");
  });
});

it("waits for the user's own credentials when the build has none", async () => {
  await open({}, false);
  expect(auth.step.kind).toBe("missingCredentials");
  const own = { enabled: true, api_id: "1", api_hash: "a" };
  const preferences = Object.fromEntries(
    Object.entries(own).map(([name, value]) => [`zelk.api_credentials.${name}`, value]),
  );
  // Builds a new manager whose preferences hold zelk.api_credentials.enabled, .api_id and
  // .api_hash, enough to start without build credentials.
  await open(preferences, false);
  expect(auth.step.kind).toBe("initializing");
  // Does nothing here, as retryStart acts only from the missingCredentials step.
  await auth.retryStart();
  expect(auth.step.kind).toBe("initializing");
});
