/*
 * Draws the white ring that stands for loading, both over a thumbnail and over a picture that has
 * stalled.
 */
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { useL10n } from "../../l10n/useL10n.ts";

export function LoadingRing() {
  const { l10n } = useL10n();
  return (
    <ProgressRing
      size={46}
      stroke={3}
      color="#fff"
      trackColor="rgb(255 255 255 / 0.24)"
      label={l10n("videoPlayerLoading")}
    />
  );
}
