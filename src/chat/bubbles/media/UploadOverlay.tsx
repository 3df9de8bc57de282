/*
 * Lays a pressable veil with a progress ring and a cross over a picture while it is sent. The ring
 * follows `message.uploadProgress`, and a tap anywhere on the veil passes the message to
 * `interactions.onCancelSending`. It keeps no state and doesn't hide itself: whoever renders it
 * decides when it goes.
 */
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ContentProps } from "../ContentProps.ts";
import styles from "./media.module.css";

/** Over a picture that is being sent; a tap cancels that. */
export function UploadOverlay({ message, interactions }: ContentProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={styles.veil}
      label={l10n("countryPickerCancel")}
      onTap={() => interactions.onCancelSending(message)}
    >
      <span className={styles.upload}>
        <ProgressRing
          fraction={message.uploadProgress}
          size={40}
          stroke={2.5}
          color="#fff"
          trackColor="rgb(255 255 255 / 0.24)"
        />
        <AppIcon icon="close" size={18} />
      </span>
    </Pressable>
  );
}
