/*
 * Shows the music of a profile in one row and plays it there. The piece comes from the profile's
 * audio or, without one, from a lookup of the name in the account's chats. A tap plays the piece
 * if it has a file and otherwise opens the audio search, whose result takes the place of the
 * looked-up piece. The row's own player drives the play icon, the seek bar and the time.
 */
import { useEffect, useState } from "react";
import type { audio } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { paddedDurationText } from "../../l10n/paddedDurationText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { PlayTime } from "../../media/sound/PlayTime.tsx";
import { SeekBar } from "../../media/sound/SeekBar.tsx";
import { VoicePlayer } from "../../media/sound/VoicePlayer.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { MessageMusic } from "../../records/MessageMedia.ts";
import { TDParse } from "../../records/TDParse.ts";
import text from "../../theme/text.module.css";
import { findNamedMusic } from "./findNamedMusic.ts";
import styles from "./ProfileMusicRow.module.css";

/**
 * When both are given, audio wins and no lookup is made for the name.
 */
interface MusicRowProps {
  /** What the user put on their profile. */
  audio?: audio;
  /** What the user names in their own words instead. */
  name: string;
}

/** The music of a profile, which plays in its row for as long as the page is open. */
export function ProfileMusicRow({ audio, name }: MusicRowProps) {
  const { l10n } = useL10n();
  const { td, files } = useAccount();
  const navigator = useNavigator();
  // The initializer runs once per mounted row, so later renders keep the same player and its
  // sound.
  const [player] = useState(() => new VoicePlayer(files));
  // Disposes of the player when the row goes away; otherwise it would outlive the page.
  useEffect(() => () => player.dispose(), [player]);
  const [found, setFound] = useState<MessageMusic>();
  useEffect(() => {
    // Clears the piece of the previous name, so that it can't be played under the new one while
    // the lookup runs.
    setFound(undefined);
    if (audio || name === "") return;
    // The cleanup sets this to false, so a slow answer for an earlier name is ignored.
    let isWanted = true;
    // A piece that the user picked in the search while the lookup was running stays: chosen is
    // then defined, and the late answer is discarded.
    void findNamedMusic(td, name).then((music) => isWanted && setFound((chosen) => chosen ?? music));
    return () => {
      isWanted = false;
    };
  }, [td, audio, name]);
  const music = audio ? TDParse.music(audio) : found;

  const search = async () => {
    const chosen = await navigator.push("audioSearch", { initialQuery: name });
    // Leaving the search without a choice, or with a message that has no music, keeps the row as
    // it is.
    if (!chosen?.message.music) return;
    const { music: track, text: words } = chosen.message;
    // An empty title gives way to the words of the message, so the row doesn't end up without a
    // name.
    setFound({ ...track, title: track.title || words });
  };
  // The player belongs to this row alone, so having a current file at all is enough and no ids are
  // compared.
  const isCurrent = useSelector(player, ({ currentFileId }) => currentFileId !== undefined);
  return (
    <div>
      <Pressable
        className={styles.row}
        onTap={() => void (music?.file ? player.toggleAudio(music.file) : search())}
      >
        <AppIcon icon="musicNotes" size={22} color="var(--brand)" />
        <span className={text.body}>{l10n("profileDetailMusic")}</span>
        <span dir="auto" className={classNames(styles.title, text.footnote, text.oneLine)}>
          {music?.title ?? name}
        </span>
        {music?.file ? <PlayState player={player} /> : <AppIcon icon="chevronRight" size={17} />}
      </Pressable>
      {music && isCurrent && (
        <div className={classNames(styles.progress, text.caption)}>
          <SeekBar player={player} duration={music.duration} />
          <PlayTime player={player} duration={music.duration} textOf={paddedDurationText} />
        </div>
      )}
    </div>
  );
}

/**
 * Selects two single flags, apart from the row, for the icon at its end.
 */
function PlayState({ player }: { player: VoicePlayer }) {
  const { l10n } = useL10n();
  const isLoading = useSelector(player, (sound) => sound.isLoading);
  const isPlaying = useSelector(player, (sound) => sound.isPlaying);
  // Loading comes first, so the ring is shown even if the player already counts as playing.
  if (isLoading) return <ProgressRing size={20} label={l10n("topicChatLoading")} />;
  return (
    <AppIcon
      icon={isPlaying ? "pauseSolid" : "playSolid"}
      label={l10n(isPlaying ? "musicPlayerPause" : "musicPlayerPlay")}
      size={20}
      color="var(--brand)"
    />
  );
}
