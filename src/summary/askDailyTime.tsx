import { useState } from "react";
import { classNames } from "../base/classNames.ts";
import { twoDigits } from "../base/twoDigits.ts";
import { Button } from "../components/controls/Button.tsx";
import { ButtonRow } from "../components/controls/ButtonRow.tsx";
import { WheelColumn } from "../components/controls/WheelColumn.tsx";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import styles from "./DailySummarySheet.module.css";

interface DailyTime {
  readonly hour: number;
  readonly minute: number;
}

/** A time of day; undefined when the user leaves it as it is. */
export function askDailyTime(hour: number, minute: number): Promise<DailyTime | undefined> {
  return showAdaptiveSheet<DailyTime>(
    (close) => <DailyTimeSheet start={{ hour, minute }} onClose={close} />,
    { isTall: true, label: AppStrings.t("dailySummarySendTime") },
  );
}

function DailyTimeSheet(props: { start: DailyTime; onClose: (time?: DailyTime) => void }) {
  const { start, onClose } = props;
  const { l10n } = useL10n();
  const [hour, setHour] = useState(start.hour);
  const [minute, setMinute] = useState(start.minute);
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={classNames(text.title, styles.title)}>{l10n("dailySummarySendTime")}</h2>
      <div className={styles.wheels}>
        <WheelColumn part="hour" values={hours} index={hour} onChange={setHour} />
        <WheelColumn part="minute" values={minutes} index={minute} onChange={setMinute} />
      </div>
      <ButtonRow>
        <Button onTap={() => onClose()}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" onTap={() => onClose({ hour, minute })}>
          {l10n("addMembersDone")}
        </Button>
      </ButtonRow>
    </div>
  );
}

const upTo = (count: number) => Array.from({ length: count }, (_, value) => twoDigits(value));
const hours = upTo(24);
const minutes = upTo(60);
