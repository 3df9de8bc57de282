/*
 * Lets the user pick one of the program's icons from a list with pictures. A tap or arrow key goes
 * through a LatestChoice to the shared icon controller, and the list marks the wanted key while
 * there is one, otherwise the controller's selection. Failures come back as errors and are shown
 * while the page is still visible.
 */
import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { LatestChoice } from "../../base/LatestChoice.ts";
import { useIsShown } from "../../base/useIsShown.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import styles from "./AppIconSettingsView.module.css";
import { AppIconVariant } from "./AppIconVariant.ts";

type Key = AppIconVariant["key"];

/**
 * Built once for the module, since the variants don't change. The pictures have an empty alt
 * because the label beside them already names the icon.
 */
const options = AppIconVariant.values.map(({ key, labelKey }) => ({
  id: key,
  label: labelKey,
  leading: <img className={styles.icon} src={appIconPictures[key]} alt="" draggable={false} />,
}));

/** The looks of the program's icon. */
export function AppIconSettingsView() {
  const { l10n } = useL10n();
  const { appIcons } = useModels();
  const selected = useSelector(appIcons, (model) => model.selected);
  // Decides about the banner alone; the choices are rendered either way.
  const isSupported = useSelector(appIcons, (model) => model.supported);
  const isShown = useIsShown();
  // Arrow keys choose faster than an icon is switched.
  const [wanted, setWanted] = useState<Key>();
  // The state initializer runs when the view mounts, so all renders share one LatestChoice.
  // Creating it on each render would lose track of a choice still under way.
  const [choice] = useState(
    () =>
      new LatestChoice<Key>(async (key) => {
        // selectByKey reports a refusal as false instead of rejecting. Throwing turns it into a
        // failure that the catch in choose can show.
        if (!(await appIcons.selectByKey(key))) throw new Error(`The icon "${key}" can't be shown`);
      }, setWanted),
  );
  const choose = async (key: Key) => {
    try {
      await choice.choose(key);
    } catch (error) {
      // The switch may end after the user has left the page, and a message about it would then
      // appear out of place.
      if (isShown.current) showFailure(error, "appIconChangeFailed");
    }
  };
  return (
    <SettingsPage title="appIconTitle">
      {!isSupported && (
        <p className={classNames(styles.banner, text.footnote)}>
          <AppIcon icon="info" size={18} />
          {l10n("appIconUnsupported")}
        </p>
      )}
      <SettingsCard>
        <SettingsChoices
          label="appIconTitle"
          options={options}
          chosen={wanted ?? selected.key}
          onChoose={(key) => void choose(key)}
          inset={68}
        />
      </SettingsCard>
    </SettingsPage>
  );
}
