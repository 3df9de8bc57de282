import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./UnreadDivider.module.css";

/** The line between what was read and what is new. */
export function UnreadDivider() {
  const { l10n } = useL10n();
  return (
    <h2 tabIndex={-1} data-first-stop className={classNames(text.caption, styles.divider)}>
      {l10n("chatNewMessagesDivider")}
    </h2>
  );
}
