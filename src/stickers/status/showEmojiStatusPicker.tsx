import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Account } from "../../models/Account.ts";
import { ownStatus } from "./ownStatus.ts";
import { StatusSheet } from "./StatusSheet.tsx";

/** Lets the signed-in user choose the custom emoji beside their name, or take it away. */
export async function showEmojiStatusPicker(account: Account, current: bigint): Promise<void> {
  account.emojiPacks.loadIfNeeded();
  const chosen = await showAdaptiveSheet<bigint>(
    (close) => <StatusSheet current={current} onChoose={close} />,
    { isTall: true, label: AppStrings.t("emojiStatusSetTitle") },
  );
  if (chosen !== undefined) ownStatus(account).choose({ id: String(chosen) });
}
