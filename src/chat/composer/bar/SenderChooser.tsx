import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { PostingIdentities } from "../../model/header/PostingIdentities.ts";
import styles from "./SenderChooser.module.css";
import { showSenderPicker } from "./showSenderPicker.tsx";

interface SenderChooserProps {
  identities: PostingIdentities;
  className?: string;
}

/** Who speaks in a field, where the user has a choice. */
export function SenderChooser({ identities, className }: SenderChooserProps) {
  const { t } = useL10n();
  const sender = useSelector(identities, (model) => (model.canChoose ? model.selected : undefined));
  if (!sender) return null;
  return (
    <Pressable
      className={classNames(styles.sender, className)}
      label={t("composerSendAs", { value1: sender.title })}
      onTap={() => void showSenderPicker(identities)}
    >
      <PhotoAvatar title={sender.title} photo={sender.photo} size={28} />
      <AppIcon icon="chevronDown" size={16} color="var(--color-secondary-label)" />
    </Pressable>
  );
}
