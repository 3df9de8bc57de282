/*
 * Shows the present speed as text and opens a menu of fixed speeds beneath the button. The choice
 * is set on the player, whose `speed` then flows back into the label and the menu's mark.
 */
import { useRef } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { showPopupMenu } from "../../../components/overlay/popup/showPopupMenu.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { labelled } from "../../../l10n/labelled.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import { speedText } from "./playerTexts.ts";
import type { Controls } from "./useControls.ts";
import styles from "./VideoControls.module.css";

/**
 * A speed outside this list would still show on the button, but no item in the menu would be
 * marked.
 */
const speeds = [0.5, 0.75, 1, 1.25, 1.5, 2];

export function SpeedButton({ player, controls }: { player: VideoPlayer; controls: Controls }) {
  const { l10n } = useL10n();
  const button = useRef<HTMLButtonElement>(null);
  const speed = useSelector(player, (model) => model.speed);
  const choose = async () => {
    // Holds the controls in view while the menu is open, because the menu is anchored to a button
    // among them; `reveal` must follow on every outcome, also when nothing was chosen.
    controls.keepShown();
    const chosen = await showPopupMenu(
      button.current!,
      speeds.map((value) => ({ value, label: speedText(value), isSelected: value === speed })),
    );
    // Compared with undefined, which is what a menu closed without a choice gives.
    if (chosen !== undefined) player.setSpeed(chosen);
    controls.reveal();
  };
  return (
    <DesktopClickable
      ref={button}
      className={styles.speed}
      cornerRadius={18}
      label={labelled(l10n("videoPlayerPlaybackSpeed"), speedText(speed))}
      tooltip={l10n("videoPlayerPlaybackSpeed")}
      aria-haspopup="menu"
      onTap={() => void choose()}
    >
      {speedText(speed)}
    </DesktopClickable>
  );
}
