import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Navigator } from "../../navigation/Navigator.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { AccountBackupService } from "../AccountBackupService.ts";
import { AccountStore } from "../AccountStore.ts";
import { AuthManager } from "../AuthManager.ts";
import type { AuthCodeInfo } from "../AuthStep.ts";
import { ReviewLoginCodeService } from "../ReviewLoginCodeService.ts";
import { LoginViewState } from "./LoginViewState.ts";
import { cleanCode, expectedCodeLength } from "./steps/codeEntry.ts";

vi.mock("../../base/debugLog.ts", () => ({ debugLog: () => {} }));

let library: ScriptedBindings;
let openLogin: () => LoginViewState;
let login: LoginViewState;
let auth: AuthManager;
let accounts: AccountStore;
let navigator: Navigator;

const enter = (state: string, fields: object = {}) =>
  library.push({
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": `authorizationState${state}`, ...fields },
  });
const refuse = (message: string): TdObject => ({ "@type": "error", code: 400, message });
const shown = () => login.shownStep.kind;
const openPages = () => navigator.entries.slice(1).map((entry) => entry.page?.name);

beforeEach(async () => {
  vi.useFakeTimers();
  const made = await startTestClient();
  library = made.library;
  const { client, platform } = made;
  const backups = new AccountBackupService(client, platform);
  auth = new AuthManager({
    client,
    backups,
    reviewCodes: new ReviewLoginCodeService(platform.http, platform.settings),
    preferences: platform.preferences,
    hasBuildCredentials: true,
  });
  await auth.start();
  accounts = new AccountStore({ client, preferences: platform.preferences, backups, unsentWords: () => [] });
  navigator = new Navigator();
  openLogin = () => new LoginViewState({ client, auth, accounts, backups }, navigator);
  login = openLogin();
  login.connect();
});
afterEach(() => {
  login.dispose();
  vi.useRealTimers();
});

it.each([
  ["", "+", undefined],
  ["+49a 170", "+49 170", "DE"],
  ["1", "+1", "US"],
])("a typed number %j is shown as %j", (typed, text, country) => {
  login.setPhone(typed);
  expect([login.fields.phone, login.country?.isoCode]).toEqual([text, country]);
});

it("picking a country changes the calling code and keeps the rest", () => {
  login.setPhone("+44 20 7946");
  login.selectCountry("49");
  expect(login.phoneDigits).toBe("49207946");
  login.setPhone("+0");
  login.selectCountry("49");
  expect(login.phoneDigits).toBe("49");
});

it("shows phone entry over a later step until another number is accepted", async () => {
  enter("WaitPassword");
  login.setPhone("+12025550101");
  login.showPhoneEntry();
  expect(shown()).toBe("waitPhoneNumber");

  library.answer("setAuthenticationPhoneNumber", refuse("PHONE_NUMBER_INVALID"));
  login.submitPhone();
  await vi.advanceTimersByTimeAsync(1);
  expect([shown(), auth.errorText]).toEqual(["waitPhoneNumber", "Invalid phone number format"]);

  library.answer("setAuthenticationPhoneNumber", () => {
    enter("WaitCode");
    return { "@type": "ok" };
  });
  login.submitPhone();
  await vi.advanceTimersByTimeAsync(1);
  expect(shown()).toBe("waitCode");
});

it("going back from a QR code begins a fresh login, with the number that was typed before", () => {
  login.setPhone("+12025550101");
  enter("WaitOtherDeviceConfirmation", { link: "tg://login" });
  const slot = accounts.activeSlot;
  login.showPhoneEntry();
  expect(accounts.activeSlot).toBe(slot + 1);
  expect(openLogin().phoneDigits).toBe("12025550101");
  accounts.addAccount(auth);
  expect(openLogin().phoneDigits).toBe("");
});

it("a logged-out account makes room for a fresh login", async () => {
  enter("LoggingOut");
  enter("Closed");
  await vi.advanceTimersByTimeAsync(1);
  expect(accounts.activeSlot).toBe(1);
});

it("submits a complete code once, and lets another be sent after a minute", async () => {
  library.answer("checkAuthenticationCode", library.never);
  library.answer("resendAuthenticationCode", refuse("later"));
  enter("WaitCode", {
    code_info: {
      "@type": "authenticationCodeInfo",
      type: { "@type": "authenticationCodeTypeSms", length: 3 },
    },
  });
  expect(login.countdown.remaining).toBe(60);
  for (const code of ["12", "123", "124"]) login.setCode(code);
  expect(library.requests("checkAuthenticationCode")).toMatchObject([{ code: "123" }]);
  await vi.advanceTimersByTimeAsync(59_500);
  expect(login.countdown.remaining).toBe(1);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(login.countdown.remaining).toBe(0);
  login.resendCode();
  expect(login.countdown.remaining).toBe(60);
});

it("submits the right code that was typed while a wrong one was on its way, and no code twice", async () => {
  library.answer("checkAuthenticationCode", refuse("PHONE_CODE_INVALID"));
  enter("WaitCode", {
    code_info: {
      "@type": "authenticationCodeInfo",
      type: { "@type": "authenticationCodeTypeSms", length: 3 },
    },
  });
  for (const code of ["124", "1", "12", "123"]) login.setCode(code);
  await vi.advanceTimersByTimeAsync(100);
  expect(library.requests("checkAuthenticationCode")).toMatchObject([{ code: "124" }, { code: "123" }]);
  expect(auth.errorText).not.toBeNull();
});

it("asks for the next code in an empty field", () => {
  library.answer("checkAuthenticationEmailCode", library.never);
  enter("WaitEmailCode", { code_info: { "@type": "emailAddressAuthenticationCodeInfo", length: 6 } });
  login.setCode("123456");
  enter("WaitCode");
  expect(login.fields.code).toBe("");
});

it("offers the network rescue once when no QR link comes, and repeats what failed after it", async () => {
  enter("WaitOtherDeviceConfirmation", { link: "" });
  await vi.advanceTimersByTimeAsync(14_000);
  expect(openPages()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(openPages()).toEqual(["networkRescue"]);
  expect(auth.lastErrorIsNetwork).toBe(true);
  void login.openProxySetup();
  expect(openPages()).toEqual(["networkRescue"]);

  library.answer("getAuthorizationState", {
    "@type": "authorizationStateWaitOtherDeviceConfirmation",
    link: "tg://login",
  });
  navigator.pop(true);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(auth).toMatchObject({ step: { link: "tg://login" }, errorText: null });
  expect(openPages()).toEqual([]);
});

it.each<[string, Partial<AuthCodeInfo>, number, string]>([
  ["12 345", { method: "sms", length: 5 }, 5, "12345"],
  ["Login code: 123456.", { method: "sms" }, 5, "12345"],
  ["1234567890", { method: "sms", length: 9 }, 9, "123456789"],
  ["+1 202 555 0100", { method: "flashCall" }, 0, "12025550100"],
  ["quiet harbour", { method: "sms", numericOnly: false }, 0, "quiet harbour"],
  [" ab12cd ", { method: "email", length: 6, numericOnly: false }, 6, "ab12cd"],
])("of %j it takes the code", (typed, part, length, code) => {
  const info: AuthCodeInfo = { method: "unknown", length: 0, numericOnly: true, ...part };
  expect([expectedCodeLength(info), cleanCode(typed, info)]).toEqual([length, code]);
});
