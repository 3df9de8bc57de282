import type { ReactNode } from "react";
import type { Account } from "../models/Account.ts";
import { AccountContext } from "../models/useAccount.ts";
import { PictureFilesContext } from "./pictures/PictureFiles.ts";

/** The views within belong to the account. */
export function AccountScope({ account, children }: { account: Account; children: ReactNode }) {
  return (
    <AccountContext value={account}>
      <PictureFilesContext value={account.files}>{children}</PictureFilesContext>
    </AccountContext>
  );
}
