/*
 * Lets the user pick a day, hour and minute on three wheels and hands the date to the caller's
 * `schedule`. The sheet keeps two times: the chosen one, held as an unfinished form, and the
 * earliest that may still be chosen, from which the day wheel starts. What is shown is the later
 * of the two. The server clock passed in counts seconds, while dates count milliseconds, hence the
 * factors of 1000.
 */
import { useState } from "react";
import { twoDigits } from "../../../base/twoDigits.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { ButtonRow } from "../../../components/controls/ButtonRow.tsx";
import { WheelColumn } from "../../../components/controls/WheelColumn.tsx";
import { SheetHandle } from "../../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { formatDate } from "../../../l10n/formats.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useUnfinished } from "../../../navigation/useUnfinished.ts";
import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { FormContents } from "../../model/writing/FormContents.ts";
import type { UnfinishedForm } from "../../model/writing/UnfinishedForm.ts";
import styles from "./askSendDate.module.css";
import { timeOnDay } from "./timeOnDay.ts";

const minute = 60_000;
/**
 * The day wheel runs from the earliest day to the 365th after it.
 */
const dayCount = 366;

/**
 * Asks when a message is to be sent, until `schedule` has taken the date or the user thinks better of it. One that is there
 * already has its id.
 */
export async function askSendDate(
  vm: ChatViewModel,
  schedule: (date: Date) => Promise<boolean>,
  messageId?: number,
): Promise<void> {
  await showAdaptiveSheet(
    (close) => (
      <SendDateSheet
        clock={vm.account.td.clock}
        kept={vm.unfinished("sendDate", messageId)}
        schedule={schedule}
        onClose={close}
      />
    ),
    { label: AppStrings.t("composerSchedulePickTime"), isTall: true },
  );
}

interface SendDateSheetProps {
  clock: TelegramClock;
  kept: UnfinishedForm<FormContents["sendDate"]>;
  schedule: (date: Date) => Promise<boolean>;
  onClose: () => void;
}

function SendDateSheet({ clock, kept, schedule, onClose }: SendDateSheetProps) {
  const { l10n } = useL10n();
  // A full minute between four and five minutes ahead, or exactly five: at 12:00:40 it is
  // 12:05:00. State keeps it fixed while the clock runs on.
  const [start] = useState(() => Math.floor(clock.now / 60 + 5) * minute);
  const nextMinute = () => clock.now * 1000 + minute;
  // What was chosen may pass before the user has done. It stays until they go on: they are about to press the button.
  const [earliest, setEarliest] = useState(nextMinute);
  const { value, change, finish } = useUnfinished<FormContents["sendDate"]>({
    initial: { time: start },
    kept,
    question: "discardChangesQuestion",
    onClose,
  });
  const { isBusy, run } = useDialogAction(async (chosen: Date) => {
    // Checked again at the tap, because time went on while the sheet was open. A date that has
    // passed isn't sent: `earliest` moves up, which moves the wheels to a time that is possible,
    // and the user has to confirm that one.
    if (chosen.getTime() > clock.now * 1000) return schedule(chosen);
    setEarliest(nextMinute());
    showToast("composerSchedulePickTime");
    return false;
  }, finish);
  const date = new Date(Math.max(earliest, value.time));
  const first = new Date(earliest);
  // Counts in calendar days and not in steps of 24 hours, so days on which clocks change don't
  // shift the list. `Date` carries over the end of a month: 30 January with index 3 is 2 February.
  const dayAt = (index: number) => new Date(first.getFullYear(), first.getMonth(), first.getDate() + index);
  const days = Array.from({ length: dayCount }, (_, index) => dayAt(index));
  // The last day that has begun by `date`. It is never -1, since `date` isn't before `earliest`
  // and the first day begins no later than that.
  const day = days.findLastIndex((one) => one <= date);
  // `dayAt` still counts from the `earliest` of this render, so an index means the day the user
  // saw even if midnight has just passed. A time that is over becomes the next possible one: at
  // 15:20, hour 9 of today gives 15:21.
  const choose = (index: number, hours: number, minutes: number) => {
    const next = nextMinute();
    setEarliest(next);
    change({ time: Math.max(next, timeOnDay(dayAt(index), hours, minutes, next)) });
  };
  const hours = date.getHours();
  const minutes = date.getMinutes();
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={styles.title}>{l10n("composerSchedulePickTime")}</h2>
      <div className={styles.wheels}>
        <WheelColumn
          part="day"
          values={days.map((one) => formatDate(one, { weekday: "short", day: "numeric", month: "short" }))}
          index={day}
          onChange={(index) => choose(index, hours, minutes)}
        />
        <WheelColumn
          part="hour"
          values={hourNames}
          index={hours}
          onChange={(index) => choose(day, index, minutes)}
        />
        <WheelColumn
          part="minute"
          values={minuteNames}
          index={minutes}
          onChange={(index) => choose(day, hours, index)}
        />
      </div>
      <ButtonRow>
        <Button onTap={() => finish()}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" busy={isBusy} onTap={() => run(date)}>
          {l10n("composerScheduleConfirm")}
        </Button>
      </ButtonRow>
    </div>
  );
}

const hourNames = Array.from({ length: 24 }, (_, value) => twoDigits(value));
const minuteNames = Array.from({ length: 60 }, (_, value) => twoDigits(value));
