/*
 * Derives one of three text keys from the player's download state and uses it three times: for the
 * icon, for the label and for the toast that a tap shows. Tapping changes nothing in the player.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";

/** Tells whether the video comes from this device or from Telegram. */
export function LoadStateButton({ player }: { player: VideoPlayer }) {
  const { l10n } = useL10n();
  // The order matters: a completed file counts as local even while it has a source, and only an
  // incomplete one is told apart by `hasSource`.
  const state = useSelector(player, ({ progress, hasSource }) => {
    if (progress?.isCompleted) return "videoPlayerCachedLocally";
    return hasSource ? "videoPlayerStreamingWhileDownloading" : "videoPlayerLoading";
  });
  return (
    <IconButton
      icon={state === "videoPlayerCachedLocally" ? "checkCircle" : "download"}
      label={l10n(state)}
      onTap={() => showToast(state)}
    />
  );
}
