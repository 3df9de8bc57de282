/*
 * Shows the icon of the present display mode and opens a menu of all three, with the present one
 * marked. The choice goes to `onMode`, and the caller does the moving.
 */
import { useRef } from "react";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import type { AppIconName } from "../../../components/icons/AppIcon.tsx";
import { showPopupMenu } from "../../../components/overlay/popup/showPopupMenu.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoDisplayMode } from "../VideoSplitSession.ts";
import type { Controls } from "./useControls.ts";

/**
 * Needs an entry for every `VideoDisplayMode`, since the button looks up its icon here and asserts
 * that one is found.
 */
const modes: readonly { value: VideoDisplayMode; icon: AppIconName; label: string }[] = [
  { value: "fullscreen", icon: "fullscreen", label: "videoPlayerFullscreen" },
  { value: "pictureInPicture", icon: "pictureInPicture", label: "videoPlayerPictureInPicture" },
  { value: "split", icon: "splitScreen", label: "videoPlayerSplitScreen" },
];

interface ModeButtonProps {
  mode: VideoDisplayMode;
  onMode: (mode: VideoDisplayMode) => void;
  controls: Controls;
}

/** Offers what else the video can play in. */
export function ModeButton({ mode, onMode, controls }: ModeButtonProps) {
  const { l10n } = useL10n();
  const button = useRef<HTMLButtonElement>(null);
  const choose = async () => {
    // This button is itself one of the controls that hide, so they are held in view while the menu
    // hangs on it; `reveal` ends that once the menu has closed.
    controls.keepShown();
    const items = modes.map((item) => ({ ...item, isSelected: item.value === mode }));
    const chosen = await showPopupMenu(button.current!, items);
    controls.reveal();
    // Closing the menu without a choice, or picking the present mode, leaves the video where it
    // is.
    if (chosen && chosen !== mode) onMode(chosen);
  };
  return (
    <IconButton
      ref={button}
      icon={modes.find(({ value }) => value === mode)!.icon}
      label={l10n("videoPlayerToggleDisplayMode")}
      aria-haspopup="menu"
      onTap={() => void choose()}
    />
  );
}
