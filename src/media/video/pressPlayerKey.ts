/*
 * Maps a key press to one action on the player or its surroundings and reports whether it was
 * used. Seeking and volume changes also reveal the controls, which restarts their hiding timer.
 */
import type { KeyboardEvent } from "react";
import { commandKey } from "../../base/commandKey.ts";
import type { VideoControlsProps } from "./controls/VideoControls.tsx";

const jump = 10;
const volumeStep = 0.1;

/** Does what a key means to a player; false leaves it to others. */
export function pressPlayerKey(
  event: KeyboardEvent,
  { player, playback, mode, controls, onClose }: VideoControlsProps & { onClose: () => void },
): boolean {
  // A held key acts once, since its repeats are turned away here.
  if (event.repeat || event.altKey || event.ctrlKey || event.metaKey || event.defaultPrevented) return false;
  const seek = (by: number) => {
    // Before there is a picture the arrow does nothing, yet the key still counts as used.
    if (!player.isReady) return;
    player.seekBy(by);
    controls.reveal();
  };
  const changeVolume = (by: number) => {
    // No range check is needed: setVolume clamps to 0 and 1.
    player.setVolume(player.volume + by);
    controls.reveal();
  };
  switch (commandKey(event)) {
    case "Escape":
      onClose();
      return true;
    case " ":
      // A button that the keyboard went to is pressed by it.
      if (event.target instanceof HTMLButtonElement) return false;
      player.togglePlay();
      return true;
    case "ArrowLeft":
      seek(-jump);
      return true;
    case "ArrowRight":
      seek(jump);
      return true;
    case "ArrowUp":
      changeVolume(volumeStep);
      return true;
    case "ArrowDown":
      changeVolume(-volumeStep);
      return true;
    case "f":
      if (mode === "fullscreen") return false;
      playback.show("fullscreen");
      return true;
    default:
      return false;
  }
}
