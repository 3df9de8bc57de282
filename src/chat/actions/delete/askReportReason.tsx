import { Fragment } from "react";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import type { ChooseReason, ReportReason } from "../../model/actions/Reports.ts";
import styles from "./askReportReason.module.css";

/** Lets the user choose among the reasons that Telegram offers for a report. */
export const askReportReason: ChooseReason = (title, reasons) =>
  showAdaptiveSheet<ReportReason>(
    (close) => (
      <div className={styles.sheet}>
        <h2 className={styles.title}>{title}</h2>
        {reasons.map((reason, index) => (
          <Fragment key={reason.id}>
            {index > 0 && <InsetDivider />}
            <DesktopClickable className={styles.row} onTap={() => close(reason)}>
              {reason.text}
            </DesktopClickable>
          </Fragment>
        ))}
      </div>
    ),
    { label: title },
  );
