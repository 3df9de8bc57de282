import { expect, test, vi } from "vitest";
import { browserStorage } from "../../../protocol/browserStorage.ts";
import { createTestPlatform, type TestPlatformOptions } from "../../platform/testing/createTestPlatform.ts";
import { TdClient } from "../TdClient.ts";
import { ScriptedBindings } from "../testing/ScriptedBindings.ts";
import { startTestClient } from "../testing/startTestClient.ts";

const root = "/support/tdlib";
const slotsKey = "kestrum.accountSlots";
const activeKey = "kestrum.activeSlot";

function malformed(length = 64): Uint8Array {
  const bytes = new Uint8Array(length);
  bytes.set([40, 42], 14);
  bytes.set(new TextEncoder().encode("auth").subarray(0, length - 29), 29);
  return bytes;
}

const askForParameters = {
  "@type": "updateAuthorizationState",
  authorization_state: { "@type": "authorizationStateWaitTdlibParameters" },
};

test.each<{
  name: string;
  stored?: TestPlatformOptions["preferences"];
  files?: TestPlatformOptions["files"];
  slots: number[];
  active: number;
  saved?: string[];
  left?: string[];
}>([
  { name: "the first start", slots: [0], active: 0 },
  {
    name: "the preferences were lost",
    files: { [`${root}/td.binlog`]: "db", [`${root}/account-2/td.binlog`]: "db" },
    slots: [0, 2],
    active: 0,
  },
  {
    name: "an active slot that doesn't exist",
    stored: { [slotsKey]: ["0", "2"], [activeKey]: 5 },
    files: { [`${root}/account-2/td.binlog`]: "db" },
    slots: [0, 2],
    active: 0,
    saved: ["0", "2"],
  },
  {
    name: "a slot without a database",
    stored: { [slotsKey]: ["0", "2"], [activeKey]: 2 },
    files: { [`${root}/account-2/files/photo`]: "x" },
    slots: [0],
    active: 0,
    saved: ["0"],
    left: [],
  },
  {
    name: "malformed databases",
    stored: { [slotsKey]: ["0", "1", "3"], [activeKey]: 3 },
    files: {
      [`${root}/td.binlog`]: malformed(),
      [`${root}/account-1/td.binlog`]: malformed(33),
      [`${root}/account-3/td.binlog`]: malformed(32),
    },
    slots: [3],
    active: 3,
    saved: ["3"],
    left: [`${root}/account-3/td.binlog`, `${root}/td.binlog.malformed-session-string`],
  },
])("start after $name", async ({ stored, files, slots, active, saved, left }) => {
  const { client, platform } = await startTestClient({ preferences: stored, files });
  expect(client.configuredSlots).toEqual(slots);
  expect(client.activeSlot).toBe(active);
  expect(platform.preferences.getStringList(slotsKey)).toEqual(saved);
  if (left) expect(platform.files.paths).toEqual(left);
});

test("a slot that can't be looked into, as another user's, keeps no other from opening", async () => {
  const platform = createTestPlatform({ preferences: { [slotsKey]: ["0", "2"] } });
  const exists = async () => {
    throw new Error("EACCES: permission denied");
  };
  const client = new TdClient(new ScriptedBindings(), {
    ...platform,
    files: Object.assign(platform.files, { exists }),
  });
  await client.start();
  expect(client.configuredSlots).toEqual([0, 2]);
});

test("every client gets its own directory and the credentials in force", async () => {
  const { client, library } = await startTestClient({
    device: { localeName: "de_DE", systemVersion: " " },
    preferences: { "zelk.api_credentials.enabled": true, "zelk.api_credentials.api_id": "77" },
  });
  const slot = client.addSlot();
  library.push(askForParameters);
  library.push(askForParameters, client.clientId(slot) as number);
  await expect.poll(() => library.requests("setTdlibParameters")).toHaveLength(2);
  expect(library.requests("setTdlibParameters")).toMatchObject([
    { database_directory: root, system_language_code: "de", system_version: "android", api_id: 12345 },
    { database_directory: `${root}/account-1`, files_directory: `${root}/account-1/files` },
  ]);
});

test("an account that TDLib can't open says why, and opens at the next try", async () => {
  const { client, library } = await startTestClient();
  const reports = vi.spyOn(console, "error").mockImplementation(() => {});
  library.answer("setTdlibParameters", { "@type": "error", code: 400, message: "Can't lock file" });
  library.push(askForParameters);
  await expect.poll(() => client.openErrorForSlot(0)?.message).toBe("Can't lock file");
  library.answer("setTdlibParameters", { "@type": "ok" });
  client.sendParametersForActiveClient();
  await expect.poll(() => client.openErrorForSlot(0)).toBeNull();
  reports.mockRestore();
});

test("whoever is there before the first account hears when it is", async () => {
  const client = new TdClient(new ScriptedBindings(), createTestPlatform());
  const active: number[] = [];
  client.changes.listen(() => active.push(client.activeAccount.clientId));
  await client.start();
  expect(active).toEqual([1]);
});

test("slots are added above the highest, activated and closed; the active one can't be removed", async () => {
  const { client, library, platform } = await startTestClient({
    preferences: { [slotsKey]: ["0", "2"], [activeKey]: 2 },
    files: { [`${root}/account-2/td.binlog`]: "db" },
  });
  const onChange = vi.fn();
  client.changes.listen(onChange);
  expect(client.addSlot()).toBe(3);
  client.removeSlot(2);
  client.setActive(2);
  client.setActive(9);
  expect(onChange).not.toHaveBeenCalled();
  expect(client.replaceActiveWithFreshLoginSlot()).toBe(4);
  expect(onChange).toHaveBeenCalledTimes(1);
  expect(library.sent.filter((entry) => entry.request["@type"] === "close")).toMatchObject([{ clientId: 2 }]);
  expect(platform.preferences.getStringList(slotsKey)).toEqual(["0", "3", "4"]);
  expect(platform.preferences.getInt(activeKey)).toBe(4);
});

test("a directory is emptied only after its client closed, and its number never given again", async () => {
  const { client, library, platform } = await startTestClient();
  client.addSlot();
  const close = library.holdOpen(client.clientId(1) as number);
  platform.files.put(`${root}/account-1/td.binlog`, "half a login");
  client.removeSlot(1);
  const deleted = client.deleteSlotData(1);
  expect(client.addSlot()).toBe(2);
  client.removeSlot(2);
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(platform.files.paths).toEqual([`${root}/account-1/td.binlog`]);
  close();
  await deleted;
  expect(platform.files.paths).toEqual([]);
  const again = new TdClient(new ScriptedBindings(), { ...createTestPlatform(), ...platform });
  await again.start();
  expect(again.addSlot()).toBe(3);
});

test("what the program remembers for an account goes with it, whatever was still being written", async () => {
  const { client, library, platform } = await startTestClient({
    preferences: { "account.0.word": "first", "account.7.word": "left by a killed program", theme: "dark" },
  });
  const kept = () => platform.preferences.keys().filter((key) => key.startsWith("account."));
  const tell = (state: string, clientId: number) =>
    library.push(
      { "@type": "updateAuthorizationState", authorization_state: { "@type": `authorizationState${state}` } },
      clientId,
    );
  expect(kept()).toEqual(["account.0.word"]);
  const first = client.activeAccount;
  tell("LoggingOut", first.clientId);
  await first.preferences.set("word", "too late");
  expect(kept()).toEqual([]);

  client.addSlot();
  const removed = client.openAccounts.at(-1)!;
  await removed.preferences.set("word", "second");
  tell("WaitPhoneNumber", removed.clientId);
  expect(removed.preferences.getString("word")).toBeUndefined();
  await removed.preferences.set("word", "third");
  expect(kept()).toEqual([`account.${removed.slot}.word`]);
  client.removeSlot(removed.slot);
  await removed.preferences.set("word", "too late");
  expect(kept()).toEqual([]);
  expect(platform.preferences.getString("theme")).toBe("dark");
});

test("the browser's storage is to be cleared for an account that leaves, not for one that moves", async () => {
  const { client, platform } = await startTestClient({ preferences: { "account.0.word": "first" } });
  const mustClear = () => platform.preferences.getBool(browserStorage.hasLeft) ?? false;
  const slot = client.addSlot();
  client.movePreferences(0, slot);
  expect(mustClear()).toBe(false);
  client.removeSlot(slot);
  expect(mustClear()).toBe(true);
});

test("what somebody read in secret is known to their new session", async () => {
  const read = { chatId: 7, to: 5, from: 0, count: 1, ids: [], isSecret: true };
  const { client } = await startTestClient({ preferences: { "account.0.read.7": JSON.stringify(read) } });
  const slot = client.addSlot();
  const { reads } = client.openAccounts.at(-1)!;
  // It is asked for as soon as somebody has signed in.
  expect(reads.all).toEqual([]);
  client.movePreferences(0, slot);
  expect(reads.all).toEqual([read]);
});

test("deleting the first slot's data spares the other slots, and a slot in use is never deleted", async () => {
  const files = {
    [`${root}/td.binlog`]: "db",
    [`${root}/files/photo`]: "x",
    [`${root}/account-1/td.binlog`]: "db",
    [`${root}/account-3/td.binlog`]: "db",
  };
  const { client, platform } = await startTestClient({
    files,
    preferences: { [slotsKey]: ["0", "1", "3"], [activeKey]: 1 },
  });
  await expect(client.deleteSlotData(0)).rejects.toThrow("still in use");
  client.removeSlot(0);
  await client.deleteSlotData(0);
  expect(platform.files.paths).toEqual([`${root}/account-1/td.binlog`, `${root}/account-3/td.binlog`]);
});

test("a deletion that the program's end cut off is finished at the next start", async () => {
  const first = await startTestClient({
    files: { [`${root}/td.binlog`]: "login" },
    preferences: { [slotsKey]: ["0"] },
  });
  first.library.holdOpen(first.client.activeClientId);
  const fresh = first.client.replaceActiveWithFreshLoginSlot();
  void first.client.deleteSlotData(0);
  await expect.poll(() => first.platform.preferences.getStringList("kestrum.slotsToClear")).toEqual(["0"]);
  first.platform.files.put(`${root}/account-${fresh}/td.binlog`, "new");

  const library = new ScriptedBindings();
  const second = new TdClient(library, { ...createTestPlatform(), ...first.platform });
  await second.start();
  expect(first.platform.files.paths).toEqual([`${root}/account-1/td.binlog`]);
  expect(second.configuredSlots).toEqual([1]);
});
