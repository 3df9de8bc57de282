import { classNames } from "../base/classNames.ts";
import { twoDigits } from "../base/twoDigits.ts";
import { Button } from "../components/controls/Button.tsx";
import { ButtonRow } from "../components/controls/ButtonRow.tsx";
import { WheelColumn } from "../components/controls/WheelColumn.tsx";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useUnfinished, type WaitingPlace } from "../navigation/useUnfinished.ts";
import text from "../theme/text.module.css";
import styles from "./DailySummarySheet.module.css";

export interface DailyTime {
  readonly hour: number;
  readonly minute: number;
}

/** A time of day; undefined when the user leaves it as it is. */
export function askDailyTime(
  start: DailyTime,
  kept: WaitingPlace<DailyTime>,
): Promise<DailyTime | undefined> {
  return showAdaptiveSheet<DailyTime>(
    (close) => <DailyTimeSheet start={start} kept={kept} onClose={close} />,
    { isTall: true, label: AppStrings.t("dailySummarySendTime") },
  );
}

interface DailyTimeSheetProps {
  start: DailyTime;
  kept: WaitingPlace<DailyTime>;
  onClose: (time?: DailyTime) => void;
}

function DailyTimeSheet({ start, kept, onClose }: DailyTimeSheetProps) {
  const { l10n } = useL10n();
  const { value, change, finish } = useUnfinished<DailyTime>({
    initial: start,
    kept,
    question: "discardChangesQuestion",
    onClose: (time) => onClose(time as DailyTime | undefined),
  });
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={classNames(text.title, styles.title)}>{l10n("dailySummarySendTime")}</h2>
      <div className={styles.wheels}>
        <WheelColumn
          part="hour"
          values={hours}
          index={value.hour}
          onChange={(hour) => change({ ...value, hour })}
        />
        <WheelColumn
          part="minute"
          values={minutes}
          index={value.minute}
          onChange={(minute) => change({ ...value, minute })}
        />
      </div>
      <ButtonRow>
        <Button onTap={() => finish()}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" onTap={() => finish(value)}>
          {l10n("addMembersDone")}
        </Button>
      </ButtonRow>
    </div>
  );
}

const upTo = (count: number) => Array.from({ length: count }, (_, value) => twoDigits(value));
const hours = upTo(24);
const minutes = upTo(60);
