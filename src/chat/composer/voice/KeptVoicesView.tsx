/*
 * Shows a row for each voice note that waits in the chat's "voices" entry, where it can be played,
 * sent or discarded. Sending and discarding go through one KeptVoices for the chat, which writes
 * the shortened list back to that same entry. The selector reads it from there, so a row goes away
 * without a list of its own being kept here. Each row has its own player.
 */
import { useEffect, useMemo, useState } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { askToDiscard } from "../../../components/overlay/askToDiscard.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { PlayButton } from "../../../media/sound/PlayButton.tsx";
import { PlayTime } from "../../../media/sound/PlayTime.tsx";
import { SeekBar } from "../../../media/sound/SeekBar.tsx";
import { VoicePlayer } from "../../../media/sound/VoicePlayer.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { VoiceContent } from "../../model/writing/FormContents.ts";
import { KeptVoices } from "./KeptVoices.ts";
import styles from "./KeptVoicesView.module.css";

/** The chat's unsent voice notes, to be heard, sent or thrown away. */
export function KeptVoicesView({ vm }: { vm: ChatViewModel }) {
  const voices = useSelector(vm.unfinished("voices"), ({ content }) => content);
  const kept = useMemo(() => new KeptVoices(vm), [vm]);
  return (
    <div aria-live="polite">
      {voices?.map((voice) => (
        <KeptVoice key={voice.path} kept={kept} voice={voice} />
      ))}
    </div>
  );
}

function KeptVoice({ kept, voice }: { kept: KeptVoices; voice: VoiceContent }) {
  const { l10n } = useL10n();
  const { path, duration } = voice;
  // The path is read only through the first render's closure. That holds because rows are keyed by
  // path: another path is another row with a new player.
  const [player] = useState(() => new VoicePlayer({ path: async () => path }));
  useEffect(() => () => player.dispose(), [player]);
  const discard = async () => {
    // The note may have been sent while the question was open. Then discard no longer finds it in
    // the list and deletes no file.
    if (await askToDiscard("composerDiscardRecording")) kept.discard(voice);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: it has nothing of a form
    <div role="group" className={styles.voice} aria-label={l10n("composerUnsentVoice")}>
      <IconButton
        icon="trash"
        size={18}
        label={l10n("richTextComposerDiscard")}
        onTap={() => void discard()}
      />
      <PlayButton
        className={styles.play}
        sound={player}
        size={14}
        onTap={() => void player.toggleVoice({ id: 1 })}
      />
      <SeekBar player={player} duration={duration} />
      <PlayTime className={styles.time} player={player} duration={duration} />
      <IconButton
        icon="sendSolid"
        size={18}
        color="var(--brand)"
        label={l10n("composerSend")}
        onTap={() => void kept.send(voice)}
      />
    </div>
  );
}
