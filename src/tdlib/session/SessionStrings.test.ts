import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ScriptedBindings } from "../testing/ScriptedBindings.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { TdSessionRestoreException } from "./TdSessionRestoreException.ts";

interface SessionRecord {
  dcId?: number;
  apiId?: number;
  userId?: number;
  key?: number;
  size?: number;
}

function sessionString({ dcId = 2, apiId = 12345, userId = 42, key = 0xfb, size = 271 }: SessionRecord = {}) {
  const bytes = Buffer.alloc(Math.max(size, 271));
  bytes.writeUInt8(dcId, 0);
  bytes.writeUInt32BE(apiId, 1);
  bytes.fill(key, 6, 262);
  bytes.writeBigInt64BE(BigInt(userId), 262);
  return bytes.subarray(0, size).toString("base64url");
}

const state = (name: string, more = {}) => ({ "@type": `authorizationState${name}`, ...more });
const accountOne = "/support/tdlib/account-1";

/** Signs in client 1 as user 1; every other client goes through the given states, then stays in the last. */
function signIn(library: ScriptedBindings, states: object[]) {
  const left = [...states];
  library
    .answer("getAuthorizationState", (_, clientId) =>
      clientId === 1
        ? state("Ready")
        : ((left.length > 1 ? left.shift() : left[0]) as ReturnType<typeof state>),
    )
    .answer("getMe", (_, clientId) => ({ "@type": "user", id: clientId === 1 ? 1 : 42 }));
}

/** The waits of the real thing, without their time. */
async function settle<T>(promise: Promise<T>): Promise<T> {
  promise.catch(() => {});
  await vi.advanceTimersByTimeAsync(60_000);
  return promise;
}

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ["", "TDLib session string is empty"],
  ["no*base64", "TDLib session string is not valid base64url"],
  [sessionString({ size: 270 }), "TDLib session string decoded size is 270, expected 271"],
  [sessionString({ dcId: 0, apiId: 0 }), "TDLib session string has invalid DC id"],
  [sessionString({ apiId: 0, userId: 0, key: 0 }), "TDLib session string has invalid API id"],
  [sessionString({ userId: 0, key: 0 }), "TDLib session string has invalid user id"],
  [sessionString({ key: 0 }), "TDLib session string has an empty auth key"],
  [sessionString({ userId: 43 }), "TDLib session string user mismatch: expected 42, got 43"],
])("refuses a bad session string: %#", async (text, message) => {
  const { client } = await startTestClient();
  expect(() => client.validateSessionString(text, 42)).toThrow(message);
});

test("takes either alphabet, with or without padding", async () => {
  const { client } = await startTestClient();
  const text = sessionString();
  expect(text).toMatch(/[-_]/);
  client.validateSessionString(` ${text}\n`, 42);
  client.validateSessionString(`${text.replaceAll("-", "+").replaceAll("_", "/")}==`, 42);
});

test("exports only what belongs to the account and the credentials in force", async () => {
  const { client, library, platform } = await startTestClient();
  const native = vi.spyOn(library, "exportSessionString").mockResolvedValue(sessionString());
  await expect(client.exportSessionStringForSlot(0, 42)).rejects.toThrow("No TDLib session file");
  platform.files.put(client.sessionFileForSlot(0), "db");
  await expect(client.exportSessionStringForSlot(0, 42)).resolves.toBe(sessionString());
  expect(native).toHaveBeenCalledWith("/support/tdlib/td.binlog", 12345, 42);
  await expect(client.exportSessionStringForSlot(0, 7)).rejects.toThrow("expected 7, got 42");
  native.mockResolvedValue(sessionString({ apiId: 5 }));
  await expect(client.exportSessionStringForSlot(0, 42)).rejects.toThrow(
    "API id mismatch: expected 12345, got 5",
  );
  library.hasSessionStrings = false;
  await expect(client.exportSessionStringForSlot(0, 42)).rejects.toThrow("backup is unavailable");
});

test("a restored session becomes the active account in an emptied slot", async () => {
  const { client, library, platform } = await startTestClient({ files: { [`${accountOne}/old`]: "x" } });
  const imported = vi.spyOn(library, "importSessionString").mockImplementation(async (_, path) => {
    expect(platform.files.paths).toEqual([]);
    platform.files.put(path, "login");
  });
  signIn(library, [state("WaitTdlibParameters"), state("Ready")]);
  await expect(settle(client.restoreSessionSlot(sessionString()))).resolves.toBe(1);
  expect(imported).toHaveBeenCalledTimes(1);
  expect(library.requests("setTdlibParameters")).toMatchObject([{ database_directory: accountOne }]);
  expect(client.activeSlot).toBe(1);
  expect(platform.preferences.getStringList("kestrum.accountSlots")).toEqual(["0", "1"]);
});

test("restoring an account that is signed in only switches to it", async () => {
  const { client, library } = await startTestClient();
  signIn(library, [state("Ready")]);
  client.setActive(client.addSlot());
  await expect(settle(client.restoreSessionSlot(sessionString({ userId: 1 })))).resolves.toBe(0);
  expect(client.configuredSlots).toEqual([0, 1]);
  expect(client.activeSlot).toBe(0);
});

const aborted = { "@type": "error", code: 500, message: "Request Aborted" };

test.each([
  { states: [state("WaitCode")], message: "Saved account session requires reauthorization" },
  {
    states: [state("WaitPhoneNumber")],
    message: "Restored account session is not authorized for slot 1",
    isPlain: true,
  },
  { states: [aborted], message: "Saved account session is invalid or has been revoked" },
  {
    states: [state("Ready"), state("Ready"), state("LoggingOut")],
    message: "Restored account session closed during verification for slot 1: authorizationStateLoggingOut",
  },
  {
    states: [state("WaitTdlibParameters")],
    message: "Timed out restoring account session for slot 1",
    isPlain: true,
  },
])(
  "a session that can't be restored leaves nothing behind: $message",
  async ({ states, message, isPlain }) => {
    const { client, library, platform } = await startTestClient();
    vi.spyOn(library, "importSessionString").mockImplementation(async (_, path) => {
      platform.files.put(path, "login");
    });
    signIn(library, states);
    const failure = await settle(client.restoreSessionSlot(sessionString())).catch((error: unknown) => error);
    expect(failure).toMatchObject({ message });
    expect(failure instanceof TdSessionRestoreException).toBe(!isPlain);
    expect(client.configuredSlots).toEqual([0]);
    expect(client.activeSlot).toBe(0);
    expect(platform.files.paths).toEqual([]);
    expect(library.sentTypes.filter((type) => type === "close")).toHaveLength(1);
  },
);

test.each([
  { last: state("WaitPassword"), requiresInteractiveLogin: true },
  { last: state("Ready"), requiresInteractiveLogin: false },
])("a fresh session is approved by the old one, then: $last", async ({ last, requiresInteractiveLogin }) => {
  const { client, library } = await startTestClient();
  const qr = (link: string) => state("WaitOtherDeviceConfirmation", { link });
  signIn(library, [state("WaitPhoneNumber"), qr(""), qr("tg://login?token=1"), last]);
  library
    .answer("requestQrCodeAuthentication", { "@type": "ok" })
    .answer("confirmQrCodeAuthentication", { "@type": "session" })
    .answer("getMe", { "@type": "user", id: 42 });
  await expect(settle(client.createFreshSessionFromSlot(0))).resolves.toEqual({
    slot: 1,
    requiresInteractiveLogin,
  });
  const confirmed = library.sent.find((entry) => entry.request["@type"] === "confirmQrCodeAuthentication");
  expect(confirmed).toMatchObject({ clientId: 1, request: { link: "tg://login?token=1" } });
  expect(client.activeSlot).toBe(1);
});
