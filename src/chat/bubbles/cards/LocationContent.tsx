import { classNames } from "../../../base/classNames.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { isSecretChat } from "../../../tdlib/isSecretChat.ts";
import text from "../../../theme/text.module.css";
import { MapPicture } from "../../location/MapPicture.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { FloatingMeta } from "../media/FloatingMeta.tsx";
import { OriginAbove } from "../media/OriginAbove.tsx";
import styles from "./LocationContent.module.css";

/** A location on a small map; a tap opens the large one. */
export function LocationContent(props: ContentProps) {
  const { chatId = 0 } = props.message;
  const location = props.message.location!;
  const isSecret = isSecretChat(chatId);
  const { l10n } = useL10n();
  const navigator = useNavigator();
  return (
    <OriginAbove {...props}>
      <FloatingMeta {...props} isPill>
        <Pressable
          className={styles.card}
          onTap={() => void navigator.push("location", { message: props.message })}
        >
          <span className={styles.lines}>
            <span dir="auto" className={classNames(styles.title, !location.title && styles.unnamed)}>
              {location.title || l10n("composerLocation")}
            </span>
            {location.address && (
              <span dir="auto" className={classNames(text.twoLines, styles.address)}>
                {location.address}
              </span>
            )}
          </span>
          <MapPicture
            className={styles.map}
            location={location}
            width={220}
            height={120}
            isSecret={isSecret}
          />
        </Pressable>
      </FloatingMeta>
    </OriginAbove>
  );
}
