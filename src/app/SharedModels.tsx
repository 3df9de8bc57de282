import type { ReactNode } from "react";
import { useSelector } from "../base/useSelector.ts";
import { PictureFilesContext } from "../components/pictures/PictureFiles.ts";
import type { AppModels } from "../models/AppModels.ts";
import { AccountContext } from "../models/useAccount.ts";
import { ModelsContext } from "../models/useModels.ts";

/** Gives the views within what the program shares, and what belongs to the active account. */
export function SharedModels({ models, children }: { models: AppModels; children: ReactNode }) {
  const account = useSelector(models.openAccounts, (accounts) => accounts.active);
  return (
    <ModelsContext value={models}>
      <AccountContext value={account}>
        <PictureFilesContext value={account.files}>{children}</PictureFilesContext>
      </AccountContext>
    </ModelsContext>
  );
}
