/*
 * Fills the frame while the player has no picture ready: the thumbnail lies beneath, and over it
 * stands either the loading ring or the reason of a failure with a button to try again. Which of
 * the two appears follows from the player's `failure` alone, so the ring is back once a retry
 * clears it.
 */
import { useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { LoadingRing } from "./LoadingRing.tsx";
import type { VideoPlayer } from "./player/VideoPlayer.ts";
import styles from "./VideoPlayerView.module.css";

/** The video's thumbnail, until there is a picture or after it could not be shown. */
export function LoadingPicture({ player }: { player: VideoPlayer }) {
  const { l10n } = useL10n();
  // A key for `l10n`, not finished text; null means that loading goes on.
  const failure = useSelector(player, (model) => model.failure);
  return (
    <>
      <TDImage image={player.session.thumbnail} fit="contain" className={styles.thumbnail} />
      <div className={styles.state} role="status">
        {failure ? (
          <>
            <p className={text.footnote}>{l10n(failure)}</p>
            <Button className={styles.retry} onTap={() => player.retry()}>
              {l10n("commonTryAgain")}
            </Button>
          </>
        ) : (
          <LoadingRing />
        )}
      </div>
    </>
  );
}
