import { beforeEach, expect, it, vi } from "vitest";
import { encodeSessionString } from "../../protocol/sessionString.ts";
import { startTestClient, type TestClient } from "../tdlib/testing/startTestClient.ts";
import { AccountBackupService } from "./AccountBackupService.ts";

const directory = "/documents/account_session_backups";
const userId = 12345;
const session = encodeSessionString({
  dcId: 2,
  apiId: 12345,
  userId,
  authKey: new Uint8Array(256).fill(7),
  isBot: false,
});
const file = (fields: object) =>
  JSON.stringify({ format: "zelk.tdlib.session_string.v1", sessionString: "text", ...fields });

let made: TestClient;
let service: AccountBackupService;

beforeEach(async () => {
  made = await startTestClient();
  made.library.answer("getMe", {
    "@type": "user",
    id: userId,
    first_name: "Mara",
    phone_number: "12025550100",
  });
  vi.spyOn(made.library, "exportSessionString").mockResolvedValue(session);
  made.platform.files.put(made.client.sessionFileForSlot(0), "database");
  service = new AccountBackupService(made.client, made.platform);
});

it("writes a file from which the account can be read again", async () => {
  const backup = await service.backupActiveAccount();
  const text = await made.platform.files.readText(`${directory}/12345.json`);
  expect(Object.entries(JSON.parse(text))).toEqual([
    ["format", "zelk.tdlib.session_string.v1"],
    ["id", "12345"],
    ["accountId", "12345"],
    ["slot", 0],
    ["userId", userId],
    ["name", "Mara"],
    ["phone", "+1 202 555 0100"],
    ["createdAt", expect.stringMatching(/^\d{4}-.*\.\d+Z$/)],
    ["sessionString", session],
  ]);
  expect(await service.listBackups()).toEqual([backup]);
});

it("lists the newest of each account, and leaves damaged and foreign files alone", async () => {
  const files = {
    "1.json": file({ accountId: "1", userId: 1, createdAt: "2024-01-01T00:00:00.000Z" }),
    "1-later.json": file({ accountId: "1", userId: 1, createdAt: "2025-01-01T00:00:00.000Z", name: "later" }),
    "2.json": file({ format: "tovrel.tdlib.session_string.v1", id: "2" }),
    "cut.json": file({ accountId: "3" }).slice(0, -5),
    "foreign.json": file({ accountId: "4", format: "other" }),
    "blank.json": file({ accountId: "5", sessionString: " " }),
    "nameless.json": file({}),
    "7.json": file({ accountId: { id: 7 } }),
    "list.json": "[]",
    "6.txt": file({ accountId: "6" }),
  };
  for (const [name, content] of Object.entries(files))
    made.platform.files.put(`${directory}/${name}`, content);
  const backups = await service.listBackups();
  expect(backups.map(({ accountId, name, createdAt }) => [accountId, name, createdAt.getTime()])).toEqual([
    ["1", "later", Date.UTC(2025, 0)],
    ["2", "2", 0],
  ]);
});

it("deletes every copy of a backup, whatever its name", async () => {
  for (const [name, accountId] of Object.entries({ "1": "1", "1 (copy)": "1", "2": "2" }))
    made.platform.files.put(`${directory}/${name}.json`, file({ accountId }));
  await service.delete((await service.listBackups())[0]!);
  expect((await service.listBackups()).map((backup) => backup.accountId)).toEqual(["2"]);
});

it("offers only accounts that aren't signed in", async () => {
  made.platform.files.put(`${directory}/1.json`, file({ accountId: "1" }));
  made.platform.files.put(`${directory}/12345.json`, file({ accountId: "12345" }));
  expect((await service.listRestorableBackups()).map((backup) => backup.accountId)).toEqual(["1"]);
  made.library.answer("getMe", { "@type": "error", code: 401, message: "Unauthorized" });
  expect(await service.listRestorableBackups()).toHaveLength(2);
});

it.each([
  ["it is switched off", () => service.setEnabled(false)],
  ["the account's session is over", () => service.deleteAccountId(String(userId))],
])("leaves nothing behind when %s, not even a backup under way", async (_, end) => {
  let finish = (_: string) => {};
  vi.spyOn(made.library, "exportSessionString").mockReturnValue(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  const running = service.backupActiveAccountIfEnabled();
  await expect.poll(() => made.library.exportSessionString).toHaveBeenCalled();
  await end();
  finish(session);
  await running;
  if (!service.isEnabled) await service.backupActiveAccountIfEnabled();
  await expect.poll(() => made.platform.files.paths.filter((path) => path.startsWith(directory))).toEqual([]);
});

it("deletes the backups also when the disk has no room for the setting", async () => {
  await service.backupActiveAccount();
  vi.spyOn(made.platform.preferences, "set").mockRejectedValue(new Error("ENOSPC: no space left on device"));
  await expect(service.setEnabled(false)).rejects.toThrow("ENOSPC");
  expect(await service.listBackups()).toEqual([]);
});

it.each([["../../evil"], ["a/b.c"]])("keeps the file of %s in its folder", async (id) => {
  made.platform.files.put(`${directory}/${id.replace(/[^\w-]/g, "_")}.json`, "x");
  await service.deleteAccountId(id);
  expect(made.platform.files.paths).toEqual(["/support/tdlib/td.binlog"]);
});
