import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import styles from "./ConnectionLine.module.css";

/** Says what the program waits for, once that takes longer than a moment. */
export function ConnectionLine() {
  const { l10n } = useL10n();
  const key = useSelector(useModels().connection, (connection) => connection.textKey);
  return (
    <p role="status" className={classNames(styles.line, text.footnote)}>
      {key && <span key={key}>{l10n(key)}</span>}
    </p>
  );
}
