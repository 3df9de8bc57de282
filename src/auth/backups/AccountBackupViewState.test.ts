import { beforeEach, expect, test, vi } from "vitest";
import type { ConfirmOptions } from "../../components/overlay/confirmDialog.tsx";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { TdSessionRestoreException } from "../../tdlib/session/TdSessionRestoreException.ts";
import type { AccountSessionBackup } from "../AccountSessionBackup.ts";
import { AccountBackupViewState } from "./AccountBackupViewState.ts";

const questions: unknown[] = [];
let isSure: boolean;
beforeEach(() => {
  isSure = true;
  questions.length = 0;
});

vi.mock("../../components/overlay/confirmDialog.tsx", () => ({
  confirmDialog: async ({ title }: ConfirmOptions) => {
    questions.push(title);
    return isSure;
  },
}));

const { showSessionImportSheet } = vi.hoisted(() => ({ showSessionImportSheet: vi.fn() }));
vi.mock("./showSessionImportSheet.tsx", () => ({ showSessionImportSheet }));

test("who left the page before a session was refused isn't led back to it", async () => {
  showSessionImportSheet.mockResolvedValueOnce("a session").mockResolvedValue(undefined);
  const models = {
    backups: {
      async restoreSessionString() {
        view.dispose();
        throw new TdSessionRestoreException("refused");
      },
    },
  };
  const view = new AccountBackupViewState(models as never, false, () => {});
  await view.importSession();
  expect([showSessionImportSheet.mock.calls.length, questions]).toEqual([1, []]);
});

test.each([
  ["deletes what was saved", true, 1, 1],
  ["keeps what was saved after a no", false, 1, 0],
  ["asks nothing when there is nothing to lose", false, 0, 1],
])("switching backups off %s", async (_, answer, savedCount, switchedOff) => {
  isSure = answer;
  const setEnabled = vi.fn();
  const listBackups = async () => Array(savedCount).fill({});
  const view = new AccountBackupViewState({ backups: { listBackups, setEnabled } } as never, false, () => {});
  await view.setEnabled(false);
  expect(questions).toHaveLength(savedCount);
  expect(setEnabled).toHaveBeenCalledTimes(switchedOff);
});

test("a backup that brought its account back isn't called invalid when the fresh session fails", async () => {
  const remove = vi.fn();
  const models = {
    auth: {},
    accounts: {
      adoptRestoredAccount: async () => {},
      createFreshSessionFromRestoredSlot: async () => {
        throw new TdSessionRestoreException("refused");
      },
    },
    backups: { restore: async () => 1, delete: remove },
  };
  const close = vi.fn();
  const view = new AccountBackupViewState(models as never, true, close);
  await view.restore({} as AccountSessionBackup);
  expect(questions).toEqual(["accountBackupRestoreTitle", "accountBackupFreshSessionTitle"]);
  expect(remove).not.toHaveBeenCalled();
  expect(close).toHaveBeenCalled();
});

test.each([
  ["ENOSPC: no space left on device, write", "The disk is full"],
  [
    "EACCES: permission denied, open '/home/proxy/1.json'",
    "The system doesn’t let Zelk use this file or folder",
  ],
  ["EEXIST: file already exists, mkdir '/backups'", "The file or folder isn’t there any more"],
  ["ENOENT: no such file or directory, mkdir '/network'", "The file or folder isn’t there any more"],
])("says why a backup couldn't be written, also when backups are switched on: %s", async (message, text) => {
  const backups = {
    isEnabled: true,
    setEnabled: async () => {},
    listBackups: async () => [{ accountId: "1" }],
    backupActiveAccount: () => Promise.reject(new Error(message)),
  };
  const view = new AccountBackupViewState({ backups } as never, false, () => {});
  for (const act of [() => view.backUpNow(), () => view.setEnabled(true)]) {
    const shown = appOverlay.toasts.length;
    await act();
    expect(appOverlay.toasts.slice(shown).map((toast) => toast.text)).toEqual([text]);
  }
  expect(view).toMatchObject({
    isBusy: false,
    isLoading: false,
    isEnabled: true,
    backups: [{ accountId: "1" }],
  });
});
