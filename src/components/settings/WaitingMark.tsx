import { useL10n } from "../../l10n/useL10n.ts";
import { AppIcon } from "../icons/AppIcon.tsx";

/** Beside what the user changed and Telegram doesn't have yet. */
export function WaitingMark() {
  const { l10n } = useL10n();
  return (
    <AppIcon icon="clock" size={14} color="var(--color-tertiary-label)" label={l10n("messageStateSending")} />
  );
}
