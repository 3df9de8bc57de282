import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import styles from "./ChatPreviewText.module.css";

const badgeKeys = [
  "commonUiNewFileBadge",
  "commonUiMentionedBySomeoneBadge",
  "commonUiDraftBadge",
  "commonUiMentionMeBadge",
] as const;

interface ChatPreviewTextProps {
  sender?: string;
  /** May begin with the key of a badge, such as "commonUiNewFileBadge". */
  preview: string;
  isDraft?: boolean;
}

/** The one line of a chat's last message. */
export function ChatPreviewText({ sender, preview, isDraft = false }: ChatPreviewTextProps) {
  const { l10n } = useL10n();
  const badge = badgeKeys.find((key) => preview.startsWith(key));
  const line = preview.replaceAll("\n", " ");
  const message = badge ? l10n(badge) + line.slice(badge.length) : line;
  return (
    // The sender's name begins the line, so the line runs as that does.
    <span dir={!isDraft && sender ? "auto" : undefined} className={styles.preview}>
      {isDraft && <span className={classNames(styles.lead, styles.red)}>{l10n("commonUiDraftBadge")}</span>}
      {!isDraft && sender && (
        <>
          <span className={styles.lead}>
            <span className={styles.sender}>{sender}</span>:
          </span>{" "}
        </>
      )}
      {/* A direction of its own: cut at its end, and not at its beginning, whatever the script. */}
      <span dir="auto" className={classNames(styles.message, badge && !isDraft && styles.red)}>
        {message}
      </span>
    </span>
  );
}
