import { type ReactNode, useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import { AccountScope } from "../components/AccountScope.tsx";
import type { AppModels } from "../models/AppModels.ts";
import { ModelsContext } from "../models/useModels.ts";
import { strangersModels } from "./strangersModels.ts";

/** Gives the views within what the program shares, and what belongs to the account that is shown. */
export function SharedModels({ models, children }: { models: AppModels; children: ReactNode }) {
  const account = useSelector(models.openAccounts, (accounts) => accounts.active);
  // Also under the lock, until somebody comes in with the PIN.
  const isStranger = useSelector(models.appLock, ({ enabled }) => enabled) && account.td.clientId === 0;
  const shown = useMemo(() => (isStranger ? strangersModels(models) : models), [isStranger, models]);
  return (
    <ModelsContext value={shown}>
      <AccountScope account={account}>{children}</AccountScope>
    </ModelsContext>
  );
}
