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
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./askBirthday.module.css";

const daysOfMonths = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
const firstYear = 1900;

/** The day that was chosen, with year 0 for none; null to clear it, undefined when the user left it as it is. */
export function askBirthday(current: birthdate | undefined): Promise<birthdate | null | undefined> {
  return showAdaptiveSheet<birthdate | null>((close) => <BirthdaySheet current={current} onClose={close} />, {
    label: AppStrings.t("profileDetailBirthday"),
    isTall: true,
  });
}

interface BirthdaySheetProps {
  current: birthdate | undefined;
  onClose: (result?: birthdate | null) => void;
}

function BirthdaySheet({ current, onClose }: BirthdaySheetProps) {
  const { l10n, t } = useL10n();
  const [years] = useState(() => {
    const thisYear = new Date(presentTime()).getFullYear();
    return [0, ...Array.from({ length: thisYear - firstYear + 1 }, (_, index) => thisYear - index)];
  });
  const [month, setMonth] = useState(current?.month || 1);
  const [chosenDay, setDay] = useState(current?.day || 1);
  const [yearIndex, setYearIndex] = useState(() => Math.max(0, years.indexOf(current?.year ?? 0)));
  const year = years[yearIndex]!;
  const lastDay = lengthOf(month, year);
  const day = Math.min(chosenDay, lastDay);
  const done = () => onClose({ "@type": "birthdate", day, month, year });
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <div className={styles.header}>
        <Pressable className={styles.cancel} onTap={() => onClose()}>
          {l10n("countryPickerCancel")}
        </Pressable>
        <h2 className={text.title}>{l10n("profileDetailBirthday")}</h2>
        <Pressable className={styles.done} onTap={done}>
          {l10n("addMembersDone")}
        </Pressable>
      </div>
      <div className={styles.wheels}>
        <WheelColumn
          part="month"
          values={upTo(12).map((value1) => t("editProfileBirthMonth", { value1 }))}
          index={month - 1}
          onChange={(index) => setMonth(index + 1)}
        />
        <WheelColumn
          part="day"
          values={upTo(lastDay).map((value1) => t("editProfileBirthDay", { value1 }))}
          index={day - 1}
          onChange={(index) => setDay(index + 1)}
        />
        <WheelColumn
          part="year"
          values={years.map((value1) =>
            value1 === 0 ? t("editProfileNoBirthYear") : t("editProfileBirthYear", { value1 }),
          )}
          index={yearIndex}
          onChange={setYearIndex}
        />
      </div>
      {current && (
        <Button kind="destructive" className={classNames(styles.clear)} onTap={() => onClose(null)}>
          {l10n("editProfileClearBirthday")}
        </Button>
      )}
    </div>
  );
}

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);

/** 29 February stays where the year isn't told. */
function lengthOf(month: number, year: number): number {
  return year === 0 ? daysOfMonths[month - 1]! : new Date(year, month, 0).getDate();
}
