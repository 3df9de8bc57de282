import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { durationText } from "../../../l10n/durationText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { appNavigator } from "../../../navigation/Navigator.ts";
import type { MusicTrack } from "../MusicTrack.ts";
import { PlayButton } from "../PlayButton.tsx";
import type { VoicePlayer } from "../VoicePlayer.ts";
import styles from "./MusicBar.module.css";
import { MusicCover } from "./MusicCover.tsx";
import { musicName } from "./musicName.ts";
import { playbackModes } from "./playbackModes.ts";
import { showPlaylist } from "./showPlaylist.tsx";

/** The current track and what can be done with it, as wide as the window. */
export function MusicBar({ track }: { track: MusicTrack }) {
  const { l10n } = useL10n();
  const { music } = useModels();
  const mode = useSelector(music, (player) => player.mode);
  const isOfThisAccount = useSelector(music, (player) => player.isOfActiveAccount);
  const { id: messageId, chatId, senderName: title = "" } = track;
  const openMessage = () => {
    if (chatId && messageId) void appNavigator.push("chat", { chatId, title, messageId });
  };
  return (
    <div className={styles.bar}>
      <MusicCover />
      <Pressable className={styles.about} disabled={!isOfThisAccount} onTap={openMessage}>
        <span className={styles.name} dir="auto">
          {musicName(track.music)}
        </span>
        <Progress player={music.player} duration={track.music.duration} />
        <Details player={music.player} {...track.music} />
      </Pressable>
      <IconButton
        icon={playbackModes[mode].icon}
        label={l10n(playbackModes[mode].label)}
        color={mode === "sequence" ? undefined : "var(--music-accent)"}
        onTap={() => music.cycleMode()}
      />
      <PlayButton className={styles.play} sound={music} size={22} onTap={() => music.toggleCurrent()} />
      <IconButton icon="nextSolid" label={l10n("musicPlayerNextTrack")} onTap={() => music.next()} />
      <IconButton icon="playlist" label={l10n("musicPlayerShowPlaylist")} onTap={() => showPlaylist(music)} />
      <IconButton
        className={styles.close}
        icon="close"
        label={l10n("musicPlayerClose")}
        onTap={() => music.closeWidget()}
      />
    </div>
  );
}

interface TimeProps {
  player: VoicePlayer;
  /** Seconds; stands in until the file is open. */
  duration: number;
}

function Progress({ player, duration }: TimeProps) {
  const fraction = useSelector(player, (playing) => {
    const total = playing.duration || duration;
    return total > 0 ? Math.min(1, playing.position / total) : 0;
  });
  return (
    <span className={styles.track}>
      <span style={{ transform: `scaleX(${fraction})` }} />
    </span>
  );
}

function Details({ player, duration, performer }: TimeProps & { performer?: string }) {
  const position = useSelector(player, (playing) => Math.floor(playing.position));
  const total = useSelector(player, (playing) => Math.floor(playing.duration || duration));
  const time = total > 0 && `${durationText(position)} / ${durationText(total)}`;
  const name = performer?.trim();
  return (
    <span className={styles.details}>
      {name && <span className={styles.performer}>{name}</span>}
      {name && time && <span className={styles.dot}> · </span>}
      {time}
    </span>
  );
}
