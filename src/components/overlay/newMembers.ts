import type { Account } from "../../models/Account.ts";
import { addMembers } from "../../people/addMembers.ts";
import { unfinishedMembers } from "../../people/unfinishedMembers.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { TdLostError } from "../../tdlib/TdLostError.ts";
import { tellNotAdded } from "./tellNotAdded.ts";

/**
 * Whom the user wants in a group or channel, by their ids, until Telegram knows it. Who couldn't be added is named. When
 * Telegram refuses all of them, they are chosen again as soon as the user comes back to add people.
 */
export const newMembers = perAccount(
  (account: Pick<Account, "people" | "td">, chatId: number) =>
    new PendingChoices<Record<number, true>>(account.td, `member/${chatId}`, async (people) => {
      const userIds = Object.keys(people).map(Number);
      try {
        tellNotAdded(await addMembers(account, chatId, userIds), account);
      } catch (refusal) {
        const chosen = unfinishedMembers(account.td, chatId);
        if (!(refusal instanceof TdLostError))
          chosen.keep([...new Set([...(chosen.content ?? []), ...userIds])]);
        throw refusal;
      }
    }),
);
