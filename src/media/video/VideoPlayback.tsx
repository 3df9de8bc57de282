import { showAdaptiveMediaRoute } from "../../components/overlay/showAdaptiveMediaRoute.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { VideoController } from "./VideoController.ts";
import { VideoPlayerView } from "./VideoPlayerView.tsx";
import type { VideoDisplayMode, VideoSplitSession } from "./VideoSplitSession.ts";

/** The places in which a chat's video can play, and the way from one to another. */
export class VideoPlayback {
  /** The pane beside the whole program. */
  readonly split = new VideoController();
  /** The small window that floats over all pages. */
  readonly floating = new VideoController();

  /** Plays where a video plays already, else over everything. */
  play(session: VideoSplitSession): void {
    if (this.split.session) this.show(session, "split");
    else if (this.floating.session) this.show(session, "pictureInPicture");
    else this.show(session, "fullscreen");
  }

  /** Moves the video to where the user wants it; the player there lets them choose another place. */
  show(session: VideoSplitSession, mode: VideoDisplayMode): void {
    // The pane stays beneath a player that covers everything, the window doesn't.
    if (mode === "pictureInPicture") this.split.close();
    else this.floating.close();
    if (mode === "split") this.split.play(session);
    else if (mode === "pictureInPicture") this.floating.play(session);
    else this.showOverEverything(session);
  }

  close(): void {
    this.split.close();
    this.floating.close();
  }

  private showOverEverything(session: VideoSplitSession): void {
    void showAdaptiveMediaRoute(
      (close) => (
        <VideoPlayerView
          {...session}
          presentation="fullscreen"
          displayMode="fullscreen"
          onClose={close}
          onDisplayMode={(next) => {
            close();
            this.show(session, next);
          }}
        />
      ),
      AppStrings.t("sharedMediaVideos"),
    );
  }
}
