/*
 * Shows the user's own camera picture while the call's video is on, and a plain camera icon while
 * it is off. One flag from the calls model decides both the picture and the switch button, so the
 * two come and go together.
 */
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallScreen.module.css";
import { CallVideoView } from "./CallVideoView.tsx";

/** What the other side sees of the user, in a corner. */
export function OwnVideo() {
  const { calls } = useModels();
  const { l10n } = useL10n();
  // Without a call this is undefined and counts as off. CallVideoView asserts that a call exists,
  // so it must not be rendered then.
  const isOn = useSelector(calls, ({ call }) => call?.videoEnabled);
  return (
    <>
      <div className={styles.own}>
        {isOn ? <CallVideoView side="local" /> : <AppIcon icon="videoSolid" size={26} />}
      </div>
      {isOn && (
        <Pressable
          className={styles.flip}
          label={l10n("callSwitchCamera")}
          tooltip={l10n("callSwitchCamera")}
          onTap={() => calls.switchCamera()}
        >
          <AppIcon icon="cameraSwitch" size={22} />
        </Pressable>
      )}
    </>
  );
}
