/*
 * Scans a login code with the camera and confirms it for the signed-in account. The camera runs
 * while the preview is in sight and nothing is being approved. A found code stops it and goes out
 * as a query; success closes the page with true, while a failure is shown and scanning starts
 * again. `isBusy` ties this together, because the effect that starts and stops the camera follows
 * it.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { withTimeout } from "../../base/timing.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useIsInSight } from "../../components/useIsInSight.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import { CodeCamera } from "./CodeCamera.ts";
import styles from "./QrLoginScannerView.module.css";

const answerLimitMs = 20_000;

/** Lets another device sign in by the code that it shows. */
export function QrLoginScannerView() {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const close = useClosePage();
  const video = useRef<HTMLVideoElement>(null);
  const [isBusy, setBusy] = useState(false);
  // The camera is created once and keeps its first callbacks. Calling through this ref lets it
  // reach the function of the latest render.
  const approve = useRef<(link: string) => void>(() => {});
  const [camera] = useState(
    () =>
      new CodeCamera(
        () => video.current,
        (link) => approve.current(link),
      ),
  );
  // The selector builds a new object each time, so it takes `shallowEqual` to see that the three
  // values are the same.
  const { state, torch, stream } = useSelector(
    camera,
    ({ state, torch, stream }) => ({ state, torch, stream }),
    shallowEqual,
  );

  approve.current = async (link) => {
    // Comes before the query, or the next look, 150 ms later, could find the same code and send it
    // again.
    camera.stop();
    setBusy(true);
    try {
      await withTimeout(td.query({ "@type": "confirmQrCodeAuthentication", link }), answerLimitMs);
      // The camera is disposed when the page unmounts, so this tells whether the page is still
      // there. If it has gone, neither a toast nor a second `close` may follow.
      if (camera.isDisposed) return;
      showToast("privacyLoginQrAccepted");
      close(true);
    } catch (error) {
      if (camera.isDisposed) return;
      // A text that is no URL, such as "hello", can't have been a login code, so the user hears
      // that instead of the query's error.
      if (URL.canParse(link)) showFailure(error, "privacyLoginQrAcceptFailed");
      else showToast("privacyLoginQrInvalid");
      // Lets the effect below start the camera again. After a success it stays busy, so that
      // scanning doesn't resume while the page closes.
      setBusy(false);
    }
  };

  // Under the lock a stranger could hold their own device before it.
  const isInSight = useIsInSight(video);
  useEffect(() => {
    if (isInSight && !isBusy) void camera.start();
    else camera.stop();
  }, [camera, isInSight, isBusy]);
  // Kept apart from starting and stopping, because disposing is final: a disposed camera notifies
  // nobody any more.
  useEffect(() => () => camera.dispose(), [camera]);
  useLayoutEffect(() => {
    // The last picture stays while its code is being approved.
    if (video.current && stream) video.current.srcObject = stream;
  }, [stream]);

  return (
    <div className={styles.page} data-theme="dark">
      <video ref={video} className={styles.preview} autoPlay muted playsInline />
      <div className={styles.shade}>
        {state === "failed" ? (
          <p role="alert" className={classNames(styles.failure, text.body)}>
            {l10n("privacyLoginQrNoCamera")}
          </p>
        ) : (
          <div className={styles.frame} data-busy={isBusy || undefined}>
            {(isBusy || state === "starting") && (
              <ProgressRing size={30} stroke={2.8} color={isBusy ? "var(--brand)" : "#fff"} />
            )}
          </div>
        )}
        <div className={styles.texts}>
          <h1 className={styles.title}>{l10n("privacyScanLoginQr")}</h1>
          <p className={classNames(styles.subtitle, text.callout)}>{l10n("privacyScanLoginQrSubtitle")}</p>
        </div>
      </div>
      <div className={styles.buttons}>
        <CircleButton icon="close" label={l10n("commonClose")} onTap={() => close(false)} />
        <span className={styles.space} />
        <CircleButton
          icon="cameraSwitch"
          label={l10n("callSelectCamera")}
          onTap={isBusy || state === "failed" ? undefined : () => void camera.switchCamera()}
        />
        <CircleButton
          icon="flashlight"
          label={l10n("privacyLoginQrTorch")}
          isActive={torch === "on"}
          onTap={
            isBusy || torch === "unavailable" ? undefined : () => camera.toggleTorch().catch(showFailure)
          }
        />
      </div>
    </div>
  );
}

/**
 * Leaving out `onTap` is how the page disables a button, as it does for the torch when the camera
 * has none.
 */
function CircleButton(props: { icon: AppIconName; label: string; isActive?: boolean; onTap?: () => void }) {
  const { icon, label, isActive = false, onTap } = props;
  return (
    <Pressable
      className={classNames(styles.circle, isActive && styles.active)}
      label={label}
      tooltip={label}
      disabled={!onTap}
      onTap={onTap}
    >
      <AppIcon icon={icon} size={22} />
    </Pressable>
  );
}
