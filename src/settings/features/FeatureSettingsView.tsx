/*
 * Offers switches for clean mode, ghost mode and two tabs, and shortcuts to the pages of other
 * features. The two modes are models of their own, whose changes are asynchronous, may need the
 * user's consent and can fail; the tabs are plain properties of the theme. In both cases the page
 * shows what the model holds and keeps no copy of it.
 */
import { Fragment } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useModels } from "../../models/useModels.ts";
import { pageRef } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";

/**
 * A title is also the key of its row, so two shortcuts can't share one.
 */
const shortcuts = [
  { title: "keywordBlockerTitle", page: pageRef("keywordBlocker", {}) },
  { title: "messageActionTranslate", page: pageRef("translationSettings", {}) },
  { title: "summarySettingsTitle", page: pageRef("summarySettings", {}) },
  { title: "proxyRescueTitle", page: pageRef("networkRescue", {}) },
] as const;

/** What the program can do beyond showing chats. */
export function FeatureSettingsView() {
  const texts = useTelegramText();
  const navigator = useNavigator();
  const theme = useThemeController();
  const { cleanMode, ghostMode } = useModels();
  // The switches get the model's own state and not what was tapped, so a declined dialog leaves
  // their value as it was.
  const isClean = useSelector(cleanMode, ({ enabled }) => enabled);
  const isGhost = useSelector(ghostMode, ({ enabled }) => enabled);
  const showChannelsTab = useTheme((model) => model.showChannelsTab);
  const showMomentsTab = useTheme((model) => model.showMomentsTab);

  // Asks for consent until it has been given once. Declining changes neither the mode nor
  // introSeen, so the next attempt asks again; switching off goes through without a question.
  const setClean = async (value: boolean) => {
    if (value && !cleanMode.introSeen) {
      const isWanted = await confirmDialog({
        title: "cleanModeTitle",
        message: "cleanModeIntro",
        confirmText: "cleanModeEnable",
      });
      if (!isWanted) return;
      // Noted before the mode is switched on, so that if this fails the next attempt doesn't ask
      // again.
      cleanMode.markIntroSeen();
    }
    await cleanMode.setEnabled(value);
  };
  // Unlike clean mode, this asks each time it is switched on, because no answer is remembered.
  const setGhost = async (value: boolean) => {
    if (value) {
      // The message consists of two texts on lines of their own, so it is put together here
      // instead of being named by a single key.
      const isWanted = await confirmDialog({
        title: "ghostModeTitle",
        message: `${AppStrings.t("ghostModeIntro")}\n${AppStrings.t("ghostModeVanishing")}`,
        confirmText: "ghostModeEnable",
      });
      if (!isWanted) return;
    }
    // Awaited so that the toast comes only after the mode has been set; a rejection skips the
    // toast and ends in tell.
    await ghostMode.setEnabled(value);
    if (value) showToast("ghostModeEnabledToast");
  };
  // The switches don't wait for the setters, so a rejection would go unhandled if it weren't
  // caught with this.
  const tell = (error: unknown) => showFailure(error);

  return (
    <SettingsPage title="featureTitle">
      <SettingsSection title="featureHighlights" note="featureHighlightsHint">
        <SettingsSwitchRow
          title="cleanModeTitle"
          value={isClean}
          onChange={(value) => void setClean(value).catch(tell)}
        />
        <InsetDivider />
        <SettingsSwitchRow
          title="ghostModeTitle"
          value={isGhost}
          onChange={(value) => void setGhost(value).catch(tell)}
        />
      </SettingsSection>
      <SettingsSection title="featureShortcuts">
        {shortcuts.map(({ title, page }, index) => (
          <Fragment key={title}>
            {index > 0 && <InsetDivider />}
            <SettingsRow title={texts(title)} onTap={() => void navigator.open(page)} />
          </Fragment>
        ))}
      </SettingsSection>
      <SettingsSection title="featureBottomTabs">
        <SettingsSwitchRow
          title="tabChannels"
          value={showChannelsTab}
          // Clean mode hides them.
          disabled={isClean}
          onChange={(value) => {
            theme.showChannelsTab = value;
          }}
        />
        <InsetDivider />
        <SettingsSwitchRow
          title="tabMoments"
          value={showMomentsTab}
          onChange={(value) => {
            theme.showMomentsTab = value;
          }}
        />
      </SettingsSection>
    </SettingsPage>
  );
}
