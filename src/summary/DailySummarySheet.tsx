import { useState } from "react";
import { classNames } from "../base/classNames.ts";
import { Reader } from "../base/Reader.ts";
import { twoDigits } from "../base/twoDigits.ts";
import { useIsShown } from "../base/useIsShown.ts";
import { useSelector } from "../base/useSelector.ts";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../components/settings/SettingsSwitchRow.tsx";
import { groupText } from "../l10n/groupText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import type { Pages } from "../navigation/Pages.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { usePeople } from "../people/usePeople.ts";
import { Unfinished } from "../tdlib/Unfinished.ts";
import text from "../theme/text.module.css";
import { askDailyTime, type DailyTime } from "./askDailyTime.tsx";
import styles from "./DailySummarySheet.module.css";
import { DailySummaryStore } from "./DailySummaryStore.ts";
import { lacksKey } from "./SummaryApi.ts";

const unfinishedTime = Unfinished.kind(
  "dailyTime",
  Reader.fields<DailyTime>({ hour: Reader.number, minute: Reader.number }),
);

/** Whether and when a chat gets its daily summary. */
export function DailySummarySheet({ chatId }: Pages["dailySummary"]["input"]) {
  const { l10n } = useL10n();
  const { summaries, platform } = useModels();
  const { td } = useAccount();
  const store = DailySummaryStore.of(td);
  const navigator = useNavigator();
  const { enabled, hour, minute, failure } = useSelector(store, (model) => model.configFor(chatId));
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  const isShown = useIsShown();
  /** What the user chose, while it is being done. */
  const [wanted, setWanted] = useState<boolean>();
  const keep = (change: Promise<void>) => change.catch((error) => showFailure(error, "dailySummarySection"));

  /** What the service lacks for a summary, as a text key. */
  const missing = async () => {
    if (!summaries.isConfigured) return "dailySummaryNeedApi";
    return (await lacksKey(summaries, platform.http)) ? "summaryNeedSetup" : null;
  };
  const turnOn = async () => {
    const reason = await missing();
    if (!isShown.current) return;
    if (reason) {
      showToast(reason);
      await navigator.push("summarySettings", {});
      if (await missing()) return;
    }
    await keep(store.setEnabled(chatId, true));
  };
  const setEnabled = async (value: boolean) => {
    setWanted(value);
    await (value ? turnOn() : keep(store.setEnabled(chatId, false)));
    setWanted(undefined);
  };
  const pickTime = async () => {
    const time = await askDailyTime({ hour, minute }, unfinishedTime(td, chatId));
    if (time) await keep(store.setSendTime(chatId, time.hour, time.minute));
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={classNames(text.title, styles.title)}>{l10n("dailySummarySection")}</h2>
      <SettingsSection note={groupText("dailySummaryHint", isChannel)}>
        <SettingsSwitchRow
          title="dailySummaryEnable"
          value={wanted ?? enabled}
          isBusy={wanted !== undefined}
          onChange={(value) => void setEnabled(value)}
        />
        {enabled && (
          <>
            <InsetDivider />
            <SettingsRow
              title="dailySummarySendTime"
              value={`${twoDigits(hour)}:${twoDigits(minute)}`}
              onTap={() => void pickTime()}
            />
          </>
        )}
      </SettingsSection>
      {enabled && failure && (
        <p className={classNames(text.footnote, styles.failure)} role="status">
          {failure}
        </p>
      )}
    </div>
  );
}
