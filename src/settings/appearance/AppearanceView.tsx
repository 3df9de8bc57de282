/*
 * Gathers the settings of the look on one page: mode, app icon, font, brand colour, sizes and the
 * sharing of a whole theme. Mode, colour and sizes are changed in place through the shared theme
 * controller, while icon and font open pages of their own. The values shown are read through
 * subscriptions, so they follow changes made on those pages or by an imported theme. A sample chat
 * sits above the two size sliders, so their effect can be seen while they move. Export copies a
 * link made from the current theme and icon, and import hands the models and the navigator to
 * importTheme.
 */
import { useIsShown } from "../../base/useIsShown.ts";
import { useSelector } from "../../base/useSelector.ts";
import { copyText } from "../../components/copyText.ts";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { AppearanceMode } from "../../theme/appearanceChoices.ts";
import { ThemePack } from "../../theme/ThemePack.ts";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./AppearanceView.module.css";
import { BrandSwatches } from "./BrandSwatches.tsx";
import { importTheme } from "./importTheme.ts";
import { ScaleSlider } from "./ScaleSlider.tsx";

/**
 * Each row looks its glyph up by the id of its mode, so a mode added to AppearanceMode.values
 * needs an entry here too.
 */
const modeGlyphs = { system: "systemMode", light: "sun", dark: "moon" } as const;

/** Light or dark, colour, fonts and sizes, and the whole look as a link. */
export function AppearanceView() {
  const models = useModels();
  const { theme, appIcons, platform } = models;
  // Goes into the exported theme link, which is built at the moment of the tap and so carries the
  // look as it is then.
  const { productDomain } = platform.settings;
  const navigator = useNavigator();
  const isShown = useIsShown();
  // Waits for work that may end in a message. An undefined or empty result shows nothing, and
  // neither does one that arrives after the page has gone. The failure of the work itself isn't
  // handled here, so it has to be dealt with by the work passed in.
  const tellEndOf = async (work: Promise<string | undefined>) => {
    const message = await work;
    if (message && isShown.current) showToast(message);
  };
  // The label of no font at all is a text, too.
  useL10n();
  // Each selector subscribes to one value, and the page renders again when that value changes.
  // Reading theme.mode directly would leave the old mode marked after a change.
  const mode = useTheme((model) => model.mode);
  const fonts = useTheme((model) => model.effectiveFontChainLabel);
  // The whole variant is needed, because the row shows its label as the value and finds its
  // picture by the key.
  const icon = useSelector(appIcons, (model) => model.selected);
  return (
    <SettingsPage title="appearanceTitle">
      <SettingsSection title="appearanceMode">
        <SettingsChoices
          label="appearanceMode"
          options={AppearanceMode.values.map((id) => ({
            id,
            label: AppearanceMode.labelKeys[id],
            leading: <RowGlyph icon={modeGlyphs[id]} />,
          }))}
          chosen={mode}
          onChoose={(chosen) => {
            // Assigning is enough: the new mode comes back through the subscription above and
            // moves the mark, so the page keeps no copy of its own.
            theme.mode = chosen;
          }}
          inset={glyphInset}
        />
      </SettingsSection>
      <SettingsSection title="appIconTitle">
        <SettingsRow
          title="appIconTitle"
          value={icon.labelKey}
          leading={<img className={styles.icon} src={appIconPictures[icon.key]} alt="" draggable={false} />}
          onTap={() => void navigator.push("appIcon", {})}
        />
      </SettingsSection>
      <SettingsSection title="appearanceFont">
        <SettingsRow
          title="appearanceFont"
          value={fonts}
          leading={<RowGlyph icon="textFont" />}
          onTap={() => void navigator.push("fontSettings", {})}
        />
      </SettingsSection>
      <SettingsSection title="appearanceColor">
        <BrandSwatches />
      </SettingsSection>
      <SettingsSection title="appearanceSize">
        <div className={styles.sample}>
          <PageContent page={pageRef("chatSample", {})} />
        </div>
        <ScaleSlider setting="fontScale" />
        <InsetDivider inset={glyphInset} />
        <ScaleSlider setting="interfaceScale" />
      </SettingsSection>
      <SettingsSection title="themePackTitle">
        <SettingsRow
          title="themePackExport"
          detail="themePackExportHint"
          leading={<RowGlyph icon="link" />}
          onTap={() =>
            void copyText(ThemePack.capture(theme, appIcons).toShareLink(productDomain), "themePackCopied")
          }
        />
        <InsetDivider inset={glyphInset} />
        <SettingsRow
          title="themePackImport"
          detail="themePackImportHint"
          leading={<RowGlyph icon="paste" />}
          onTap={() => void tellEndOf(importTheme(models, navigator))}
        />
      </SettingsSection>
    </SettingsPage>
  );
}
