/*
 * Shows the general settings as sections that each get their values from elsewhere: the theme's
 * model, TDLib's storage figures, and the model for automatic downloads. Switches show what those
 * models hold and write to them, rather than keeping a value of their own. Only the storage
 * section has state here, for the time that clearing takes. What fails while clearing or while
 * setting downloads is shown to the user.
 */
import { useState } from "react";
import { useLoaded } from "../../base/useLoaded.ts";
import { useSelector } from "../../base/useSelector.ts";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsBadge } from "../../components/settings/SettingsBadge.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { sizeText } from "../../l10n/sizeText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";

/** Storage, downloads, and how chats behave. */
export function GeneralSettingsView() {
  const navigator = useNavigator();
  const theme = useThemeController();
  // Selected one by one, so that the page is drawn again for these values and not for the whole
  // theme.
  const enterToSend = useTheme((model) => model.enterToSend);
  const openChatsAtLatest = useTheme((model) => model.openChatsAtLatest);
  // Takes the row for API credentials away, with its section, so that no empty card is left.
  const isDecoy = useIsDecoy();
  return (
    <SettingsPage title="generalTitle">
      <StorageSection />
      <DownloadSection />
      {!isDecoy && (
        <SettingsSection>
          <SettingsRow
            title="apiCredentialsTitle"
            detail="apiCredentialsCustomClientApi"
            leading={<SettingsBadge icon="speed" color="#8e7bff" />}
            onTap={() => void navigator.push("apiCredentials", {})}
          />
        </SettingsSection>
      )}
      <SettingsSection title="audioSearchChatTab">
        <SettingsSwitchRow
          title="generalSendMessageWithEnter"
          leading={<SettingsBadge icon="sendSolid" />}
          value={enterToSend}
          onChange={(value) => {
            // Set on the controller, while the switch reads the selected value: it turns once the
            // model tells of the change.
            theme.enterToSend = value;
          }}
        />
        <InsetDivider inset={56} />
        <SettingsSwitchRow
          title="generalOpenChatAtLatestMessage"
          leading={<SettingsBadge icon="arrowDown" color="#16b05a" />}
          value={openChatsAtLatest}
          onChange={(value) => {
            theme.openChatsAtLatest = value;
          }}
        />
      </SettingsSection>
    </SettingsPage>
  );
}

/** What downloaded files take. */
function StorageSection() {
  const { td } = useAccount();
  // Kept apart from the loading of the size, because the two rows are busy at different times: the
  // lower one while files are deleted, the upper one while the size is counted.
  const [isClearing, setClearing] = useState(false);
  const size = useLoaded(async () => {
    // The fast query gives an approximate size without going through all files, so the page
    // needn't wait for a full count.
    const { files_size } = await td.query({ "@type": "getStorageStatisticsFast" });
    return sizeText(files_size, 1, 1);
  });
  // Deletes first and counts afterwards. The size is asked for again after a failure too, as some
  // files may be gone by then.
  const clear = async () => {
    setClearing(true);
    try {
      // Zero for size, age and number leaves no file within the limits, and zero for the delay
      // spares no recent one; -1 would mean TDLib's defaults instead. As no file types are named,
      // TDLib still keeps thumbnails, profile photos, stickers and wallpapers.
      await td.query({
        "@type": "optimizeStorage",
        size: 0,
        ttl: 0,
        count: 0,
        immunity_delay: 0,
        return_deleted_file_statistics: false,
        chat_limit: 0,
      });
    } catch (error) {
      // Caught here, so that the steps below run in any case and the row doesn't stay busy.
      showFailure(error);
    }
    setClearing(false);
    await size.reload();
  };
  return (
    <SettingsSection title="generalStorage">
      <SettingsRow
        title="generalCacheSize"
        value={size.hasFailed ? "—" : size.value}
        isBusy={size.isLoading}
        leading={<SettingsBadge icon="storage" color="#8e8e93" />}
      />
      <InsetDivider inset={56} />
      <SettingsRow
        title={isClearing ? "generalClearingCache" : "generalClearCache"}
        isDestructive
        chevron={false}
        isBusy={isClearing}
        leading={<SettingsBadge icon="trashSolid" color="#fa5151" />}
        onTap={() => !size.isLoading && void clear()}
      />
    </SettingsSection>
  );
}

/** Which networks may load photos in full by themselves. */
function DownloadSection() {
  const { autoDownload } = useModels();
  // One flag for both networks: while either setting is being applied, both rows are busy.
  const isApplying = useSelector(autoDownload, (model) => model.isApplying);
  const onMobile = useSelector(autoDownload, (model) => model.mobileHighResImages);
  const onWifi = useSelector(autoDownload, (model) => model.wifiHighResImages);
  // A plain function that is called, not a component: a component made in here would be a new type
  // at each drawing, and React would mount its switches afresh. The detail follows the value, so a
  // row that is off says so in words. A setter that rejects is reported here, since nobody else
  // waits for its promise.
  const row = (title: string, icon: AppIconName, value: boolean, set: (value: boolean) => Promise<void>) => (
    <SettingsSwitchRow
      title={title}
      detail={value ? "generalAutoDownloadHighResImages" : "generalAutoDownloadDisabled"}
      leading={<SettingsBadge icon={icon} color="#16b05a" />}
      value={value}
      isBusy={isApplying}
      onChange={(next) => void set(next).catch((error) => showFailure(error, "generalAutoDownloadFailed"))}
    />
  );
  return (
    <SettingsSection title="generalAutoDownloadMedia">
      {row("generalAutoDownloadMobileData", "broadcast", onMobile, (value) =>
        autoDownload.setMobileHighResImages(value),
      )}
      <InsetDivider inset={56} />
      {row("generalAutoDownloadWifi", "network", onWifi, (value) => autoDownload.setWifiHighResImages(value))}
    </SettingsSection>
  );
}
