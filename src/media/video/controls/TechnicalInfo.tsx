/*
 * Puts what the player knows of its picture above what it knows of its download, each as one line
 * that changes only with its own text.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import { downloadText, pictureText, rateText } from "./playerTexts.ts";

/** Two short lines about the picture and its download. */
export function TechnicalInfo({ player, className }: { player: VideoPlayer; className?: string }) {
  const { l10n } = useL10n();
  const picture = useSelector(player, pictureText);
  // The rate is joined on only when there is a download text. A missing one passes through, and
  // the `??` below then shows the waiting text, or nothing once the player is ready.
  const download = useSelector(player, (model) => {
    const text = downloadText(model);
    return text && `${text} · ${rateText(model.downloadRate)}`;
  });
  const isReady = useSelector(player, (model) => model.isReady);
  return (
    <div className={className}>
      <div>{picture}</div>
      <div>{download ?? (isReady ? "" : l10n("videoPlayerWaitingForFile"))}</div>
    </div>
  );
}
