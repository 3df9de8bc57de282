import { classNames } from "../../base/classNames.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { durationText } from "../../l10n/durationText.ts";
import { waitText } from "../../l10n/refusalText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./SlowModeWait.module.css";

/** Stands in the place of the send button while the user may not send yet. */
export function SlowModeWait({ seconds }: { seconds: number }) {
  useL10n();
  const reason = waitText(seconds, "chatSlowModeWait");
  return (
    <Pressable
      className={classNames(text.footnote, styles.wait)}
      label={reason}
      onTap={() => showToast(reason)}
    >
      {durationText(seconds)}
    </Pressable>
  );
}
