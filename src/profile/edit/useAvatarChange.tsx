/*
 * Lets the user replace their own profile photo with a still or a moving one. A tap opens a sheet
 * that asks for the kind, the matching picker then yields a file path, and that path goes into the
 * account's kept photo setting. The same setting is read back, so the chosen file can be displayed
 * while it is still on its way. Failures while picking or choosing end in a notice.
 */
import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { pickAvatar } from "../../media/avatars/pickAvatar.ts";
import { pickMovingAvatar } from "../../media/avatars/pickMovingAvatar.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import { type AvatarFile, ownProfile } from "./ownProfile.ts";
import styles from "./useAvatarChange.module.css";

/** Gives the signed-in user a new profile photo. */
export function useAvatarChange() {
  const account = useAccount();
  const { settings, shown, isWaiting } = useKeptSettings(ownProfile(account).photo);
  const navigator = useNavigator();
  // Covers only the time from the choice of a kind until the picker is done; the wait that follows
  // is told by isWaiting, which comes from the kept setting.
  const [isBusy, setBusy] = useState(false);
  const change = async () => {
    const kind = await chooseKind();
    // The sheet gave no kind, so nothing has started and there is no busy state to undo.
    if (!kind) return;
    // Making a film small enough takes a while.
    setBusy(true);
    try {
      // Only the still picker needs the navigator and the account's client.
      const path = await (kind === "still" ? pickAvatar(navigator, account.td, "own") : pickMovingAvatar());
      // Without a path the photo stays as it was, and finally still clears the busy state.
      if (path) settings.choose({ photo: { kind, path } });
    } catch (error) {
      showFailure(error, "editProfileAvatarUpdateFailed");
    } finally {
      setBusy(false);
    }
  };
  /** The one that was chosen, until Telegram has it. */
  const file = typeof shown?.photo === "object" ? shown.photo : undefined;
  // A tap while isBusy is true stops at the || and starts no second pick. The void makes change a
  // plain tap handler that returns nothing to wait for.
  return { isBusy, isWaiting, file, change: () => void (isBusy || change()) };
}

/**
 * The kind serves as React key and as the sheet's answer, so each entry needs its own.
 */
const kinds: readonly { kind: AvatarFile["kind"]; icon: AppIconName; title: AnyKey; description: AnyKey }[] =
  [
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

/**
 * Resolves with the kind whose row was tapped, since close is handed to the rows as onChoose.
 */
function chooseKind(): Promise<AvatarFile["kind"] | undefined> {
  return showAdaptiveSheet<AvatarFile["kind"]>((close) => <KindSheet onChoose={close} />, {
    label: AppStrings.t("editProfileChooseAvatarType"),
  });
}

function KindSheet({ onChoose }: { onChoose: (kind: AvatarFile["kind"]) => void }) {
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
