/*
 * Asks for a birthday in a sheet with three wheels, in the order that dateOrder gives. The wheels
 * only change a draft in useUnfinished; the buttons end it through finish, and its onClose settles
 * the promise of askBirthday. The length of the month is worked out anew on each render, so the
 * day wheel follows month and year.
 */
import { useState } from "react";
import type { birthdate } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { presentTime } from "../../base/presentTime.ts";
import { Button } from "../../components/controls/Button.tsx";
import { WheelColumn } from "../../components/controls/WheelColumn.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { dateOrder } from "../../l10n/formats.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useUnfinished, type WaitingPlace } from "../../navigation/useUnfinished.ts";
import text from "../../theme/text.module.css";
import styles from "./askBirthday.module.css";

/**
 * February has 29 days, as this table is only read when no year is chosen.
 */
const daysOfMonths = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
const firstYear = 1900;

/** As the wheels stand. */
export interface WheelDate {
  readonly day: number;
  readonly month: number;
  /** 0 for none. */
  readonly year: number;
}

/** The day that was chosen, with year 0 for none; null to clear it, undefined when the user left it as it is. */
export function askBirthday(
  current: birthdate | undefined,
  kept: WaitingPlace<WheelDate>,
): Promise<birthdate | null | undefined> {
  return showAdaptiveSheet<birthdate | null>(
    (close) => <BirthdaySheet current={current} kept={kept} onClose={close} />,
    { label: AppStrings.t("profileDetailBirthday"), isTall: true },
  );
}

interface BirthdaySheetProps {
  current: birthdate | undefined;
  kept: WaitingPlace<WheelDate>;
  onClose: (result?: birthdate | null) => void;
}

function BirthdaySheet({ current, kept, onClose }: BirthdaySheetProps) {
  const { l10n, t } = useL10n();
  // Built once for each sheet, so that a place in the list keeps its meaning while the sheet is
  // open. In 2025 it is 0, 2025, 2024 and so on down to 1900: place 0 is no year, and place 1 the
  // present one.
  const [years] = useState(() => {
    const thisYear = new Date(presentTime()).getFullYear();
    return [0, ...Array.from({ length: thisYear - firstYear + 1 }, (_, index) => thisYear - index)];
  });
  // Without a birthday the wheels begin at 1 January with no year. A day or month of 0 becomes 1
  // as well, because no wheel has a place for it, while a year of 0 is a real choice.
  const { value, change, finish } = useUnfinished<WheelDate>({
    initial: { day: current?.day || 1, month: current?.month || 1, year: current?.year ?? 0 },
    kept,
    question: "discardChangesQuestion",
    // Three outcomes pass through here: a birthdate from done, null from the clear button and
    // undefined from cancel. They must stay distinct, since null removes the birthday and
    // undefined leaves it.
    onClose: (date) => onClose(date as birthdate | null | undefined),
  });
  const { month, year } = value;
  const lastDay = lengthOf(month, year);
  // Shortened for showing and sending, but not in the draft. With 31 chosen, February 2023 gives
  // 28; unless the day wheel reports a change meanwhile, going on to March brings back 31.
  const day = Math.min(value.day, lastDay);
  const done = () => finish({ "@type": "birthdate", day, month, year });
  // The wheels count from 0, days and months from 1: day 15 stands at index 14. Each change copies
  // the draft, so the other two parts stay as they were.
  const wheels = {
    day: {
      values: upTo(lastDay).map((value1) => t("editProfileBirthDay", { value1 })),
      index: day - 1,
      onChange: (index: number) => change({ ...value, day: index + 1 }),
    },
    month: {
      values: upTo(12).map((value1) => t("editProfileBirthMonth", { value1 })),
      index: month - 1,
      onChange: (index: number) => change({ ...value, month: index + 1 }),
    },
    year: {
      values: years.map((value1) =>
        value1 === 0 ? t("editProfileNoBirthYear") : t("editProfileBirthYear", { value1 }),
      ),
      index: Math.max(0, years.indexOf(year)),
      onChange: (index: number) => change({ ...value, year: years[index]! }),
    },
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <div className={styles.header}>
        <Pressable className={styles.cancel} onTap={() => finish()}>
          {l10n("countryPickerCancel")}
        </Pressable>
        <h2 className={text.title}>{l10n("profileDetailBirthday")}</h2>
        <Pressable className={styles.done} onTap={done}>
          {l10n("addMembersDone")}
        </Pressable>
      </div>
      <div className={styles.wheels}>
        {dateOrder().map((part) => (
          <WheelColumn key={part} part={part} {...wheels[part]} />
        ))}
      </div>
      {current && (
        <Button kind="destructive" className={classNames(styles.clear)} onTap={() => finish(null)}>
          {l10n("editProfileClearBirthday")}
        </Button>
      )}
    </div>
  );
}

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);

/** 29 February stays where the year isn't told. */
function lengthOf(month: number, year: number): number {
  // Date counts months from 0, and day 0 is the last one of the month before, so a month counted
  // from 1 fits as it is: new Date(2023, 2, 0) is 28 February 2023, and with 2024 it is the 29th.
  return year === 0 ? daysOfMonths[month - 1]! : new Date(year, month, 0).getDate();
}
