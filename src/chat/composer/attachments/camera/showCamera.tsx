import { AppIcon } from "../../../../components/icons/AppIcon.tsx";
import { showAdaptiveMediaRoute } from "../../../../components/overlay/showAdaptiveMediaRoute.ts";
import { showAdaptiveSheet } from "../../../../components/overlay/showAdaptiveSheet.tsx";
import { InsetDivider } from "../../../../components/settings/InsetDivider.tsx";
import { SettingsRow } from "../../../../components/settings/SettingsRow.tsx";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { Camera, type CaptureKind } from "./Camera.ts";
import { CameraView } from "./CameraView.tsx";

/**
 * Takes a photo or a video with the machine's camera; undefined when the user thinks better of it. When they are led
 * elsewhere in the middle of a film, `keep` gets what there is of it.
 */
export async function showCamera(keep: (film: File) => Promise<void>): Promise<File | undefined> {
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
  if (!kind) return undefined;
  const camera = new Camera(kind);
  try {
    const file = await showAdaptiveMediaRoute<File>(
      (close) => <CameraView camera={camera} onClose={close} />,
      label,
    );
    camera.stop();
    const film = !file && (await camera.film);
    if (film) await keep(film);
    return file;
  } finally {
    camera.dispose();
  }
}
