/*
 * Stacks a compact EmptyState, the reason if there is one, and below them either a progress ring
 * or the retry button. The caller holds all the state and passes it in as props.
 */
import { classNames } from "../../base/classNames.ts";
import { useRunningWait } from "../../base/useRunningWait.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { TdError } from "../../tdlib/TdError.ts";
import text from "../../theme/text.module.css";
import { Button } from "../controls/Button.tsx";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { EmptyState } from "./EmptyState.tsx";
import styles from "./LoadFailure.module.css";

interface LoadFailureProps {
  /** What was refused; the user reads why. */
  error?: unknown;
  /**
   * Wins over onRetry: the ring takes the button's place, so a second try can't be started from
   * here meanwhile.
   */
  isRetrying?: boolean;
  /** Absent when that can't help. */
  onRetry?: () => void;
}

/** Says that something couldn't be loaded, and tries again. */
export function LoadFailure({ error, isRetrying = false, onRetry }: LoadFailureProps) {
  const { l10n } = useL10n();
  const reason = error === undefined ? "" : refusalText(error);
  // A hook has to run on every render, so an error of another kind, or none, passes 0 instead of
  // skipping the call.
  useRunningWait(error instanceof TdError ? error.waitLeft : 0);
  return (
    <div className={styles.failure} role="alert">
      <EmptyState icon="warningCircle" title="loadFailed" compact />
      {reason && <p className={classNames(text.footnote, styles.reason)}>{reason}</p>}
      {isRetrying ? (
        <ProgressRing label={l10n("topicChatLoading")} />
      ) : (
        onRetry && (
          <Button className={styles.retry} onTap={onRetry}>
            {l10n("commonTryAgain")}
          </Button>
        )
      )}
    </div>
  );
}
