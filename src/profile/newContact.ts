/*
 * Adds a person to the contacts through a pending choice that is held per account and user, and
 * reports how it went.
 */
import type { importedContact$Input } from "../../protocol/generated/td.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { PendingChoices } from "../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** Somebody whom the user wants among their contacts, until Telegram knows it. */
export const newContact = perAccount(
  (td: TdAccount, user_id: number) =>
    new PendingChoices<{ contact: importedContact$Input }>(td, `contact/${user_id}`, async ({ contact }) => {
      // The toast waits for this query, so a refused request never announces success.
      await td.query({ "@type": "addContact", user_id, contact, share_phone_number: false });
      showToast("profileDetailAddFriendDone", td);
    }),
);

/**
 * A shared failure notice, so callers needn't know its text key.
 */
export const showNotAdded = (error: unknown) => showFailure(error, "profileDetailAddFriendFailed");
