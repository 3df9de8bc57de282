import { showAdaptiveMediaRoute } from "../../components/overlay/showAdaptiveMediaRoute.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { VideoPiPController, VideoSplitController } from "./VideoController.ts";
import { VideoPlayerView } from "./VideoPlayerView.tsx";
import type { VideoDisplayMode, VideoSplitSession } from "./VideoSplitSession.ts";

/** Plays where a video plays already, else over everything. */
export function playVideo(session: VideoSplitSession): void {
  if (VideoSplitController.instance.session) showVideo(session, "split");
  else if (VideoPiPController.instance.session) showVideo(session, "pictureInPicture");
  else showVideo(session, "fullscreen");
}

/** Moves the video to where the user wants it; the player there lets them choose another place. */
export function showVideo(session: VideoSplitSession, mode: VideoDisplayMode): void {
  // The pane stays beneath a player that covers everything, the window doesn't.
  if (mode === "pictureInPicture") VideoSplitController.instance.close();
  else VideoPiPController.instance.close();
  if (mode === "split") VideoSplitController.instance.play(session);
  else if (mode === "pictureInPicture") VideoPiPController.instance.play(session);
  else {
    void showAdaptiveMediaRoute(
      (close) => (
        <VideoPlayerView
          {...session}
          presentation="fullscreen"
          displayMode="fullscreen"
          onClose={close}
          onDisplayMode={(next) => {
            close();
            showVideo(session, next);
          }}
        />
      ),
      AppStrings.t("sharedMediaVideos"),
    );
  }
}
