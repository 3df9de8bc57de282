import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { focusTrail, giveFocusTo } from "../../components/overlay/focus.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { showAdaptiveMediaRoute } from "../../components/overlay/showAdaptiveMediaRoute.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { mediaKeys } from "../sound/mediaKeys.ts";
import type { VideoPlayer } from "./player/VideoPlayer.ts";
import { VideoPlayerView } from "./VideoPlayerView.tsx";
import type { VideoDisplayMode, VideoSplitSession } from "./VideoSplitSession.ts";

interface VideoServices {
  /** Makes a player, which begins at once and says when there is nothing to be seen any more. */
  open(session: VideoSplitSession, place: object, onOver: () => void): VideoPlayer;
  /** Lets the user send the video's message to another chat; pages for that lie over the navigator's. */
  forward(session: VideoSplitSession, navigator: Navigator): void;
}

interface Shown {
  readonly player: VideoPlayer;
  readonly mode: VideoDisplayMode;
  /** The pane is there too, beneath a video that covers everything and goes back to it. */
  readonly hasPane: boolean;
}

/** The one video that plays, and the way from one view to another: it plays on meanwhile. */
export class VideoPlayback extends ChangeNotifier {
  private shown: Shown | null = null;
  private uncover: () => void = () => {};
  /** What had the keyboard when the video was opened. */
  private openers: readonly Element[] = [];

  constructor(private readonly services: VideoServices) {
    super();
  }

  get player(): VideoPlayer | null {
    return this.shown?.player ?? null;
  }

  /** Who plays in the pane beside the whole program. */
  get inPane(): VideoPlayer | null {
    return this.shown?.mode === "split" || this.shown?.hasPane ? this.player : null;
  }

  /** Who plays in the small window that floats over all pages. */
  get inWindow(): VideoPlayer | null {
    return this.shown?.mode === "pictureInPicture" ? this.player : null;
  }

  /** Plays a message's video, if it has one. */
  playMessage(chatId: number, message: ChatMessage, { isMuted = false } = {}): void {
    const { id: messageId, video, image, imageWidth, imageHeight, videoDuration } = message;
    if (!video) return;
    this.play({
      chatId,
      messageId,
      video,
      thumbnail: image,
      width: imageWidth,
      height: imageHeight,
      duration: videoDuration,
      startMuted: isMuted,
      ...(message.isVanishing && { isFleeting: true, vanishing: message }),
    });
  }

  /** Plays where a video plays already, else over everything. */
  play(session: VideoSplitSession): void {
    const { shown } = this;
    if (shown && isSame(shown.player.session, session)) {
      if (session.startMuted) shown.player.setVolume(0);
      shown.player.retry();
      shown.player.play();
      return;
    }
    this.openers = focusTrail(appOverlay);
    const mode = shown?.mode ?? "fullscreen";
    this.uncover();
    this.shown?.player.dispose();
    const player = this.services.open(session, this, () => this.player === player && this.close());
    this.put({ player, mode, hasPane: shown?.hasPane ?? false });
  }

  /** Moves the video to where the user wants it. */
  show(mode: VideoDisplayMode): void {
    if (!this.shown || this.shown.mode === mode) return;
    const { player, mode: before } = this.shown;
    const { uncover } = this;
    // What covers everything gives it back by itself, but the window won't be there any more.
    if (before === "pictureInPicture") this.giveBackFocus();
    this.put({ player, mode, hasPane: mode === "fullscreen" && before === "split" });
    uncover();
  }

  forward(navigator: Navigator): void {
    if (this.player) this.services.forward(this.player.session, navigator);
  }

  /** Nothing is seen or heard of the video until `bringBack`. */
  suspend(): void {
    this.player?.suspend();
  }

  bringBack(): void {
    this.player?.bringBack();
  }

  /** A view that had the keyboard leaves. */
  giveBackFocus(): void {
    giveFocusTo(this.openers);
  }

  close(): void {
    const { player, uncover } = this;
    this.shown = null;
    player?.dispose();
    mediaKeys.closePlace(this);
    this.notifyListeners();
    uncover();
  }

  private put(shown: Shown): void {
    this.shown = shown;
    this.notifyListeners();
    if (shown.mode === "fullscreen") void this.cover(shown);
  }

  private async cover(shown: Shown): Promise<void> {
    await showAdaptiveMediaRoute((close) => {
      this.uncover = close;
      return <VideoPlayerView player={shown.player} playback={this} mode="fullscreen" onClose={close} />;
    }, AppStrings.t("sharedMediaVideos"));
    if (this.shown !== shown) return;
    this.uncover = () => {};
    if (shown.hasPane) this.put({ ...shown, mode: "split", hasPane: false });
    else this.close();
  }
}

function isSame(a: VideoSplitSession, b: VideoSplitSession): boolean {
  return a.chatId === b.chatId && a.messageId === b.messageId && a.video.id === b.video.id;
}
