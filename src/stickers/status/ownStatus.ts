/*
 * Keeps the signed-in user's emoji status as a setting of the account: loaded with getMe, kept
 * current from user updates and sent with setEmojiStatus. The id stays a decimal string
 * throughout, with "0" for no status.
 */
import type { user } from "../../../protocol/generated/td.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { Account } from "../../models/Account.ts";
import { parsePerson } from "../../people/Person.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";

const statusOf = (user: user) => ({ id: String(parsePerson(user).emojiStatusId) });

/** The custom emoji beside the signed-in user's name; "0" for none. */
export const ownStatus = perAccount(
  ({ td, people }: Pick<Account, "people" | "td">) =>
    new KeptSettings<{ id: string }>(td, "status", {
      load: async () => statusOf(await td.query({ "@type": "getMe" })),
      // Updates about other users, and of other kinds, give undefined and so carry no status.
      read: (update) =>
        update["@type"] === "updateUser" && update.user.id === people.myId
          ? statusOf(update.user)
          : undefined,
      async send(_, { id: custom_emoji_id }) {
        const type = { "@type": "emojiStatusTypeCustomEmoji", custom_emoji_id } as const;
        // "0" becomes an absent status, which clears it; "7" is wrapped as a custom emoji status.
        const emoji_status =
          custom_emoji_id === "0" ? undefined : ({ "@type": "emojiStatus", type } as const);
        await td.query({ "@type": "setEmojiStatus", emoji_status });
      },
      onRefused(error) {
        const needsPremium = /PREMIUM/i.test(String(error));
        // The premium message also serves for refusals that refusalText has no words for.
        showToast((!needsPremium && refusalText(error)) || "emojiStatusSetRequiresPremiumFailed", td);
      },
    }),
);
