/*
 * Turns pointer, keyboard and screen reader input into calls of one VoiceRecorder, and draws
 * status, time and button from what that recorder reports. A press begins, moves pass on the
 * pointer's height, and a release ends. Losing the pointer, the focus or the sight of the button
 * interrupts instead, as does unmounting. The component holds no recording state of its own.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useIsInSight } from "../../../components/useIsInSight.ts";
import { durationText } from "../../../l10n/durationText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./VoicePanel.module.css";
import { VoiceRecorder, type VoiceRecorderEvents } from "./VoiceRecorder.ts";

/** A button that records while it is held. */
export function VoicePanel(events: VoiceRecorderEvents) {
  const { l10n } = useL10n();
  // Made once, with the events of the first render: callbacks passed in later renders don't reach
  // it.
  const [recorder] = useState(() => new VoiceRecorder(events));
  const button = useRef<HTMLButtonElement>(null);
  const status = useSelector(recorder, statusOf);
  // Rounded down in the selector, so that the panel isn't drawn again for every bit of sound: 3.2
  // and 3.9 are both 3.
  const seconds = useSelector(recorder, (model) => Math.floor(model.seconds));
  const isRecording = useSelector(recorder, (model) => model.isRecording);
  const isCancelArmed = useSelector(recorder, (model) => model.isCancelArmed);
  const isInSight = useIsInSight(button);
  useEffect(() => {
    void recorder.prepare();
    return () => recorder.interrupt();
  }, [recorder]);
  useEffect(() => {
    // Nobody records who can't see that: under a page, a call or the lock, in a hidden window.
    if (!isInSight) recorder.interrupt();
  }, [recorder, isInSight]);

  const press = (event: PointerEvent<HTMLButtonElement>) => {
    if (!event.isPrimary || event.button !== 0) return;
    // Keeps moves and the release coming here when the finger slides off the button. The capture
    // also ends after an ordinary release, so interrupt is called after release as well.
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
        onPointerUp={() => recorder.release()}
        onPointerCancel={() => recorder.interrupt()}
        onLostPointerCapture={() => recorder.interrupt()}
        onContextMenu={(event) => event.preventDefault()}
        onKeyDown={(event) => {
          if (!isHoldKey(event)) return;
          // Otherwise the browser would make a click of the key, with detail 0, which onClick
          // takes for a screen reader's.
          event.preventDefault();
          // A held key sends keydown again and again; only the first one may begin.
          if (!event.repeat) void recorder.press(0);
        }}
        onKeyUp={(event) => {
          if (!isHoldKey(event)) return;
          event.preventDefault();
          recorder.release();
        }}
        onBlur={() => recorder.interrupt()}
        onClick={({ detail }) => {
          // A screen reader can't hold a button: its first click begins, the second one ends.
          if (detail > 0) return;
          if (recorder.isRecording) recorder.release();
          else void recorder.press(0);
        }}
      >
        <AppIcon icon="microphoneSolid" size={32} />
      </button>
    </div>
  );
}

function statusOf({ isReady, problem, isRecording, isCancelArmed }: VoiceRecorder): TextKey | undefined {
  // Before recording, a problem goes ahead of the hint, and until the recorder is ready there is
  // no text at all.
  if (!isRecording) return problem ?? (isReady ? "composerHoldToTalk" : undefined);
  return isCancelArmed ? "composerReleaseFingerToCancel" : "composerReleaseToSendSlideToCancel";
}
