/*
 * Shows a notice with an optional link inside the same bubble. The text prop is renamed to
 * content, since the name text already belongs to the imported styles.
 */
import { classNames } from "../../base/classNames.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./notices.module.css";

interface SystemBannerProps {
  /** Shown as it is. */
  text: string;
  /**
   * Unlike the text, its label is a key that gets translated; label and handler come together or
   * not at all.
   */
  link?: { readonly label: AnyKey; readonly onTap: () => void };
}

/** A line between messages that says what happened, and may lead elsewhere. */
export function SystemBanner({ text: content, link }: SystemBannerProps) {
  const { l10n } = useL10n();
  return (
    <div className={classNames(text.caption, styles.notice)}>
      <span className={styles.banner}>
        {content}
        {link && (
          <Pressable className={styles.link} onTap={link.onTap}>
            {l10n(link.label)}
          </Pressable>
        )}
      </span>
    </div>
  );
}
