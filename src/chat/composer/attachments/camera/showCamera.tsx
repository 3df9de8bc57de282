import { AppIcon } from "../../../../components/icons/AppIcon.tsx";
import { showAdaptiveMediaRoute } from "../../../../components/overlay/showAdaptiveMediaRoute.ts";
import { showAdaptiveSheet } from "../../../../components/overlay/showAdaptiveSheet.tsx";
import { InsetDivider } from "../../../../components/settings/InsetDivider.tsx";
import { SettingsRow } from "../../../../components/settings/SettingsRow.tsx";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import type { CaptureKind } from "./Camera.ts";
import { CameraView } from "./CameraView.tsx";

/** Takes a photo or a video with the machine's camera; undefined when the user thinks better of it. */
export async function showCamera(): Promise<File | undefined> {
  const label = AppStrings.t("composerCamera");
  const kind = await showAdaptiveSheet<CaptureKind>(
    (close) => (
      <div style={{ paddingBlock: 8 }}>
        <SettingsRow
          title="mediaSendTakePhoto"
          leading={<AppIcon icon="camera" size={22} />}
          chevron={false}
          onTap={() => close("photo")}
        />
        <InsetDivider inset={50} />
        <SettingsRow
          title="mediaSendRecordVideo"
          leading={<AppIcon icon="video" size={22} />}
          chevron={false}
          onTap={() => close("video")}
        />
      </div>
    ),
    { label },
  );
  return kind && showAdaptiveMediaRoute<File>((close) => <CameraView kind={kind} onClose={close} />, label);
}
