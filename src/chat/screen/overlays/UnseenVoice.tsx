/*
 * Shows a pause button for as long as the players name an unseen voice note and that one is
 * playing.
 */
import { useContext } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VoicePlayer } from "../../../media/sound/VoicePlayer.ts";
import { VoicesContext } from "../../../media/sound/VoicePlayers.ts";
import styles from "./floating.module.css";
import { WayThere, type WayThereProps } from "./WayThere.tsx";

/** Pauses the voice note that plays on after its message was scrolled away. */
export function UnseenVoice(place: WayThereProps) {
  // Has to be rendered inside a provider of VoicesContext, else this throws.
  const { players } = useContext(VoicesContext)!;
  const player = useSelector(players, ({ unseen }) => unseen);
  return player && <Pause {...place} player={player} />;
}

/**
 * A component of its own, because the hook that follows the player needs one to follow.
 */
function Pause({ player, ...place }: WayThereProps & { player: VoicePlayer }) {
  const { l10n } = useL10n();
  const isPlaying = useSelector(player, (voice) => voice.isPlaying);
  // When the voice stops, WayThere is unmounted with the button and hands the keyboard to the list
  // if the button had it.
  if (!isPlaying) return null;
  return (
    <WayThere {...place}>
      <DesktopClickable
        className={styles.jump}
        cornerRadius={20}
        label={l10n("musicPlayerPause")}
        onTap={() => player.pause()}
      >
        <AppIcon icon="pauseSolid" size={18} />
      </DesktopClickable>
    </WayThere>
  );
}
