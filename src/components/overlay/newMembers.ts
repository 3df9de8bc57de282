import type { Account } from "../../models/Account.ts";
import { addMembers } from "../../people/addMembers.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { tellNotAdded } from "./tellNotAdded.ts";

/** Whom the user wants in a group or channel, by their ids, until Telegram knows it. Who couldn't be added is named. */
export const newMembers = perAccount(
  (account: Pick<Account, "people" | "td">, chatId: number) =>
    new PendingChoices<Record<number, true>>(account.td, `member/${chatId}`, async (people) =>
      tellNotAdded(await addMembers(account, chatId, Object.keys(people).map(Number)), account),
    ),
);
