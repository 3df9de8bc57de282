import { useState } from "react";
import type { InputChatPhoto$Input } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { useIsShown } from "../../base/useIsShown.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { pickAvatar } from "../../media/avatars/pickAvatar.ts";
import { pickMovingAvatar } from "../../media/avatars/pickMovingAvatar.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import styles from "./useAvatarChange.module.css";

type AvatarKind = "still" | "moving";

/** Gives the signed-in user a new profile photo. */
export function useAvatarChange() {
  const { td } = useAccount();
  const navigator = useNavigator();
  const [isBusy, setBusy] = useState(false);
  const isShown = useIsShown();
  const change = async () => {
    const kind = await chooseKind();
    if (!kind) return;
    // Making a film small enough takes a while too.
    setBusy(true);
    try {
      const path = await (kind === "still" ? pickAvatar(navigator) : pickMovingAvatar());
      if (!path) return;
      await td.query({ "@type": "setProfilePhoto", photo: photoOf(kind, path), is_public: false });
      if (isShown.current) showToast("editProfileAvatarUpdated");
    } catch (error) {
      showFailure(error, "editProfileAvatarUpdateFailed");
    } finally {
      setBusy(false);
    }
  };
  return { isBusy, change: () => void (isBusy || change()) };
}

function photoOf(kind: AvatarKind, path: string): InputChatPhoto$Input {
  const file = { "@type": "inputFileLocal", path } as const;
  return kind === "still"
    ? { "@type": "inputChatPhotoStatic", photo: file }
    : { "@type": "inputChatPhotoAnimation", animation: file, main_frame_timestamp: 0 };
}

const kinds: readonly { kind: AvatarKind; icon: AppIconName; title: AnyKey; description: AnyKey }[] = [
  {
    kind: "still",
    icon: "photo",
    title: "editProfileStaticAvatar",
    description: "editProfileStaticAvatarDescription",
  },
  {
    kind: "moving",
    icon: "video",
    title: "editProfileAnimatedAvatar",
    description: "editProfileAnimatedAvatarDescription",
  },
];

function chooseKind(): Promise<AvatarKind | undefined> {
  return showAdaptiveSheet<AvatarKind>((close) => <KindSheet onChoose={close} />, {
    label: AppStrings.t("editProfileChooseAvatarType"),
  });
}

function KindSheet({ onChoose }: { onChoose: (kind: AvatarKind) => void }) {
  const { l10n } = useL10n();
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={classNames(text.title, styles.title)}>{l10n("editProfileChooseAvatarType")}</h2>
      {kinds.map(({ kind, icon, title, description }) => (
        <Pressable key={kind} className={styles.kind} onTap={() => onChoose(kind)}>
          <span className={styles.icon}>
            <AppIcon icon={icon} size={24} />
          </span>
          <span className={classNames(text.lines, styles.lines)}>
            <span className={classNames(text.body, styles.name)}>{l10n(title)}</span>
            <span className={classNames(text.caption, styles.description)}>{l10n(description)}</span>
          </span>
          <AppIcon className={styles.description} icon="chevronRight" size={17} />
        </Pressable>
      ))}
    </div>
  );
}
