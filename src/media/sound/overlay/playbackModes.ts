import type { AppIconName } from "../../../components/icons/AppIcon.tsx";
import type { MusicPlaybackMode } from "../MusicPlayerController.ts";

export const playbackModes: Readonly<Record<MusicPlaybackMode, { icon: AppIconName; label: string }>> = {
  sequence: { icon: "repeat", label: "musicPlayerModeSequence" },
  repeatOne: { icon: "repeatOnce", label: "musicPlayerModeRepeatOne" },
  shuffle: { icon: "shuffle", label: "musicPlayerModeShuffle" },
};
