import { createContext, useContext } from "react";
import type { Account } from "./Account.ts";

export const AccountContext = createContext<Account | null>(null);

/** The account that the view belongs to: the active one. Another one draws the views anew. */
export function useAccount(): Account {
  const account = useContext(AccountContext);
  if (!account) throw new Error("There is no account around this view");
  return account;
}
