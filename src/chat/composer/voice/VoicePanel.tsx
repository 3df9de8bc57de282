import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { durationText } from "../../../l10n/durationText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { watchOnScreen } from "../../../stickers/watchOnScreen.ts";
import type { VoiceNote } from "./OggRecording.ts";
import styles from "./VoicePanel.module.css";
import { VoiceRecorder } from "./VoiceRecorder.ts";

/** A button that records while it is held. */
export function VoicePanel({ onRecorded }: { onRecorded: (note: VoiceNote) => void }) {
  const { l10n } = useL10n();
  const [recorder] = useState(() => new VoiceRecorder());
  const button = useRef<HTMLButtonElement>(null);
  const status = useSelector(recorder, statusOf);
  const seconds = useSelector(recorder, (model) => Math.floor(model.seconds));
  const isRecording = useSelector(recorder, (model) => model.isRecording);
  const isCancelArmed = useSelector(recorder, (model) => model.isCancelArmed);
  const finish = async () => {
    try {
      const note = await recorder.release();
      if (note) onRecorded(note);
    } catch (error) {
      showFailure(error, "chatMessageNotSent");
    }
  };

  useEffect(() => {
    void recorder.prepare();
    // Nobody records who can't see that: under a page, under the lock, in a hidden window.
    const watch = watchOnScreen(button.current!, (isOnScreen) => !isOnScreen && recorder.cancel());
    const onHidden = () => document.hidden && recorder.cancel();
    document.addEventListener("visibilitychange", onHidden);
    return () => {
      watch.dispose();
      document.removeEventListener("visibilitychange", onHidden);
      recorder.cancel();
    };
  }, [recorder]);

  const press = (event: PointerEvent<HTMLButtonElement>) => {
    if (!event.isPrimary || event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    void recorder.press(event.clientY);
  };
  const isHoldKey = ({ key }: KeyboardEvent) => key === " " || key === "Enter";

  return (
    <div className={styles.panel}>
      <div className={classNames(styles.status, isCancelArmed && styles.armed)} role="status">
        {status && l10n(status)}
      </div>
      <div className={styles.time} data-recording={isRecording || undefined}>
        {durationText(seconds)}
      </div>
      <button
        ref={button}
        type="button"
        className={styles.button}
        aria-label={l10n("composerHoldToTalk")}
        aria-pressed={isRecording}
        data-armed={isCancelArmed || undefined}
        onPointerDown={press}
        onPointerMove={({ clientY }) => recorder.move(clientY)}
        onPointerUp={() => void finish()}
        onPointerCancel={() => recorder.cancel()}
        onLostPointerCapture={() => recorder.cancel()}
        onContextMenu={(event) => event.preventDefault()}
        onKeyDown={(event) => {
          if (!isHoldKey(event)) return;
          event.preventDefault();
          if (!event.repeat) void recorder.press(0);
        }}
        onKeyUp={(event) => {
          if (!isHoldKey(event)) return;
          event.preventDefault();
          void finish();
        }}
        onBlur={() => recorder.cancel()}
        onClick={({ detail }) => {
          // A screen reader can't hold a button: its first click begins, the second one ends.
          if (detail > 0) return;
          if (recorder.isRecording) void finish();
          else void recorder.press(0);
        }}
      >
        <AppIcon icon="microphoneSolid" size={32} />
      </button>
    </div>
  );
}

function statusOf({ isReady, problem, isRecording, isCancelArmed }: VoiceRecorder): TextKey | undefined {
  if (!isRecording) return problem ?? (isReady ? "composerHoldToTalk" : undefined);
  return isCancelArmed ? "composerReleaseFingerToCancel" : "composerReleaseToSendSlideToCancel";
}
