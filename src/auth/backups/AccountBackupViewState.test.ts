import { expect, test, vi } from "vitest";
import type { ConfirmOptions } from "../../components/overlay/confirmDialog.tsx";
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
