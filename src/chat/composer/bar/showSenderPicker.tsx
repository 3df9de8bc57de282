import { Fragment } from "react";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { PostingIdentities } from "../../model/header/PostingIdentities.ts";
import { MessageSenderOption } from "../../model/records/MessageSenderOption.ts";
import styles from "./showSenderPicker.module.css";

/** Lets the user choose the identity that messages are posted under. */
export async function showSenderPicker(identities: PostingIdentities): Promise<void> {
  const { all, selected } = identities;
  const option = await showAdaptiveSheet<MessageSenderOption>(
    (close) => (
      <div className={styles.list}>
        {all.map((sender, index) => (
          <Fragment key={sender.id}>
            {index > 0 && <InsetDivider inset={64} />}
            <SenderRow
              option={sender}
              isSelected={selected !== undefined && MessageSenderOption.sameSender(selected, sender.sender)}
              onTap={() => close(sender)}
            />
          </Fragment>
        ))}
      </div>
    ),
    { label: AppStrings.t("composerSend") },
  );
  if (!option) return;
  try {
    await identities.select(option);
  } catch (error) {
    if (option.needsPremium) showToast("premiumFeatureServerDenied");
    else showFailure(error);
  }
}

interface SenderRowProps {
  option: MessageSenderOption;
  isSelected: boolean;
  onTap: () => void;
}

function SenderRow({ option, isSelected, onTap }: SenderRowProps) {
  const { l10n } = useL10n();
  return (
    <DesktopClickable className={styles.row} aria-pressed={isSelected} onTap={onTap}>
      <PhotoAvatar title={option.title} photo={option.photo} size={36} />
      <span className={styles.title}>{option.title}</span>
      {option.needsPremium && <span className={styles.premium}>{l10n("premiumLabel")}</span>}
      {!option.needsPremium && isSelected && <AppIcon icon="check" size={18} color="var(--brand)" />}
    </DesktopClickable>
  );
}
