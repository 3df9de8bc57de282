import type { ReactNode } from "react";
import { useSelector } from "../base/useSelector.ts";
import { AccountScope } from "../components/AccountScope.tsx";
import type { AppModels } from "../models/AppModels.ts";
import { ModelsContext } from "../models/useModels.ts";

/** Gives the views within what the program shares, and what belongs to the account that is shown. */
export function SharedModels({ models, children }: { models: AppModels; children: ReactNode }) {
  const account = useSelector(models.openAccounts, (accounts) => accounts.active);
  return (
    <ModelsContext value={models}>
      <AccountScope account={account}>{children}</AccountScope>
    </ModelsContext>
  );
}
