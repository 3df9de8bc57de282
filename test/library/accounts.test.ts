import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { fileServices } from "../../host/services/fileServices.ts";
import { PathGuard } from "../../host/services/PathGuard.ts";
import { encodeEvent } from "../../host/tdlib/binlog/BinlogEvent.ts";
import { encodeTlString } from "../../host/tdlib/binlog/tlString.ts";
import { AccountBackupService } from "../../src/auth/AccountBackupService.ts";
import type { FileService, Platform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { LibraryBindings } from "./LibraryBindings.ts";
import { seeded, sessionString } from "./seededAccount.ts";

let directory: string;
let platform: Platform;
let library: LibraryBindings | null = null;

beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), "zelk-accounts-"));
  platform = { ...createTestPlatform(), files: realFiles() };
});
afterEach(async () => {
  await library?.close();
  rmSync(directory, { recursive: true, force: true });
});

function realFiles(): FileService {
  const services = fileServices(new PathGuard([directory]));
  return {
    applicationSupportDirectory: `${directory}/support`,
    documentsDirectory: `${directory}/documents`,
    temporaryDirectory: `${directory}/temporary`,
    exists: services["files.exists"],
    list: services["files.list"],
    readBytes: services["files.read"],
    readText: async (path) => readFileSync(path, "utf8"),
    write: services["files.write"],
    takeIn: () => Promise.reject(new Error("Nothing is taken in here")),
    rename: services["files.rename"],
    makeDirectory: services["files.makeDirectory"],
    delete: services["files.delete"],
  };
}

/** A program on what the one before left behind. */
async function start(): Promise<TdClient> {
  await library?.close();
  library = new LibraryBindings();
  // The program gives each answer a limit, and the process takes long to start on a busy machine.
  await library.started;
  const client = new TdClient(library, platform);
  await client.start();
  return client;
}

describeLibrary("accounts on the real library", () => {
  it("a session is restored into a new slot, backed up privately, and dropped when its file is malformed", async () => {
    const first = await start();
    expect(await first.restoreSessionSlot(` ${sessionString}\n`)).toBe(1);
    expect(await first.query({ "@type": "getMe" })).toMatchObject({ id: seeded.me.id });
    expect(await first.restoreSessionSlot(sessionString)).toBe(1);

    const backups = new AccountBackupService(first, platform);
    expect(await backups.backupActiveAccount()).toMatchObject({ name: "Mara Owner", sessionString });
    const folder = `${directory}/documents/account_session_backups`;
    const modes = [folder, `${folder}/${seeded.me.id}.json`].map((path) => statSync(path).mode & 0o777);
    expect(modes).toEqual([0o700, 0o600]);

    const second = await start();
    expect([second.configuredSlots, second.activeSlot]).toEqual([[0, 1], 1]);
    const isMe = async () =>
      expect(await second.query({ "@type": "getMe" })).toMatchObject({ id: seeded.me.id });
    await vi.waitFor(isMe, 60_000);
    const file = second.sessionFileForSlot(1);
    await library?.close();
    const malformed = { id: 1n, type: 0x2a280000, flags: 0, data: encodeTlString("auth") };
    writeFileSync(file, encodeEvent(malformed));

    const third = await start();
    expect([third.configuredSlots, third.activeSlot]).toEqual([[0], 0]);
    expect(await third.query({ "@type": "getOption", name: "version" })).toMatchObject({
      "@type": "optionValueString",
    });
  });
});
