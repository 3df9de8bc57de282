import { expect, test } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { hasLastingStorage } from "./hasLastingStorage.ts";

const newAccount = () => ({ preferences: new SnapshotPreferences() }) as unknown as TdAccount;

test("only the first account has it, and after everything was removed whoever comes first then", () => {
  const preferences = new SnapshotPreferences();
  const [ana, ben] = [newAccount(), newAccount()];
  const has = (account: TdAccount) => hasLastingStorage(account, preferences);
  expect([has(ana), has(ben), has(ana), has(ben)]).toEqual([true, false, true, false]);
  // Somebody signs in where Ana was.
  expect(has(newAccount())).toBe(false);
  void preferences.remove("miniApps.storages");
  expect([has(ben), has(ana)]).toEqual([true, false]);
});
