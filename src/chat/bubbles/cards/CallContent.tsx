import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { ReactionChips } from "../frame/ReactionRow.tsx";
import styles from "./CallContent.module.css";
import { callText, isUnansweredCall } from "./callText.ts";

/** A call that was; a tap calls back in the same way. */
export function CallContent(props: ContentProps) {
  const { message, interactions } = props;
  const { t } = useL10n();
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  return (
    <div className={styles.bubble}>
      <Pressable className={styles.call} onTap={() => interactions.onStartCall(message.callIsVideo)}>
        <span className={classNames(styles.text, isUnansweredCall(message) && styles.missed)}>
          <AppIcon icon={message.callIsVideo ? "videoSolid" : "phoneSolid"} size={18} />
          {callText(message, t)}
        </span>
        {showMeta && <MetaRow {...props} className={styles.time} />}
      </Pressable>
      {message.reactions.length > 0 && (
        <div className={styles.reactions}>
          <ReactionChips message={message} interactions={interactions} />
        </div>
      )}
    </div>
  );
}
