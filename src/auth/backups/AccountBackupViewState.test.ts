import { expect, test, vi } from "vitest";
import type { ConfirmOptions } from "../../components/overlay/confirmDialog.tsx";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { TdSessionRestoreException } from "../../tdlib/session/TdSessionRestoreException.ts";
import type { AccountSessionBackup } from "../AccountSessionBackup.ts";
import { AccountBackupViewState } from "./AccountBackupViewState.ts";

const questions: unknown[] = [];

vi.mock("../../components/overlay/confirmDialog.tsx", () => ({
  confirmDialog: async ({ title }: ConfirmOptions) => {
    questions.push(title);
    return true;
  },
}));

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
