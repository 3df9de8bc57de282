import { useL10n } from "../../l10n/useL10n.ts";
import { Button } from "../controls/Button.tsx";
import { EmptyState } from "./EmptyState.tsx";
import styles from "./LoadFailure.module.css";

/** Says that something couldn't be loaded, and tries again. */
export function LoadFailure({ onRetry }: { onRetry: () => void }) {
  const { l10n } = useL10n();
  return (
    <div className={styles.failure} role="alert">
      <EmptyState icon="warningCircle" title="loadFailed" compact />
      <Button className={styles.retry} onTap={onRetry}>
        {l10n("messageActionRetry")}
      </Button>
    </div>
  );
}
