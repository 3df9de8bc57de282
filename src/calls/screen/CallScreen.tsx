import { useEffect, useId, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import type { Overlay } from "../../components/overlay/Overlay.ts";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import { usePerson } from "../../people/usePeople.ts";
import { CallControls } from "./CallControls.tsx";
import styles from "./CallScreen.module.css";
import { CallStatus } from "./CallStatus.tsx";
import { CallVideoView } from "./CallVideoView.tsx";
import { OwnVideo } from "./OwnVideo.tsx";

/** The call that the program holds: who it is with, how it stands, and what can be done. */
export function CallScreen({ overlay }: { overlay: Overlay }) {
  const { calls } = useModels();
  const { l10n } = useL10n();
  const { userId, isVideo, phase, emojis, errorText } = useSelector(
    calls,
    ({ call, errorText }) => ({ ...call!, errorText }),
    shallowEqual,
  );
  const person = usePerson(userId);
  const screen = useRef<HTMLElement>(null);
  const nameId = useId();
  const isShowingVideo = isVideo && phase === "active";

  useEffect(() => {
    // No button has the keyboard yet: whoever is typing must not answer by accident. Nor does Escape hang up.
    screen.current?.focus({ preventScroll: true });
    const back = backDispatcher.add(() => true);
    return () => back.dispose();
  }, []);

  return (
    <section
      ref={screen}
      className={classNames(styles.screen, isShowingVideo && styles.video)}
      role="dialog"
      aria-modal
      aria-labelledby={nameId}
      tabIndex={-1}
      data-theme="dark"
    >
      {person?.photo && <TDImage className={styles.backdrop} image={person.photo} />}
      {isShowingVideo && <CallVideoView side="remote" className={styles.remote} />}
      <div className={styles.shade} />
      <div className={styles.content}>
        {!isShowingVideo && (
          <div className={styles.avatar}>
            <PhotoAvatar title={person?.name ?? ""} photo={person?.photo} size={104} />
          </div>
        )}
        <h1 id={nameId} className={styles.name} dir="auto">
          {person?.name ?? "\u00a0"}
        </h1>
        <CallStatus />
        {!isShowingVideo && phase === "active" && emojis.length > 0 && (
          <p className={styles.emojis}>
            {emojis.slice(0, 4).map((emoji, index) => (
              // The same one may come twice.
              <span key={`${index} ${emoji}`}>{emoji}</span>
            ))}
            <small>{l10n("callEndToEndEncrypted")}</small>
          </p>
        )}
        <div className={styles.space} />
        <p className={styles.error} role="alert">
          {errorText && l10n(errorText)}
        </p>
        <CallControls overlay={overlay} />
      </div>
      {isShowingVideo && <OwnVideo />}
    </section>
  );
}
