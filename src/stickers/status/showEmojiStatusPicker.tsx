import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { Account } from "../../models/Account.ts";
import { StatusSheet } from "./StatusSheet.tsx";

/** Lets the signed-in user choose the custom emoji beside their name, or take it away. */
export async function showEmojiStatusPicker({ td, emojiPacks }: Account, current: bigint): Promise<void> {
  emojiPacks.loadIfNeeded();
  const set = async (id: bigint) => {
    const type = { "@type": "emojiStatusTypeCustomEmoji", custom_emoji_id: id } as const;
    try {
      await td.query({
        "@type": "setEmojiStatus",
        emoji_status: id === 0n ? undefined : { "@type": "emojiStatus", type },
      });
    } catch (error) {
      const needsPremium = /PREMIUM/i.test(String(error));
      showToast((!needsPremium && refusalText(error)) || "emojiStatusSetRequiresPremiumFailed");
    }
  };
  await showAdaptiveSheet(
    (close) => <StatusSheet current={current} onChoose={(id) => set(id).then(() => close())} />,
    { isTall: true, label: AppStrings.t("emojiStatusSetTitle") },
  );
}
