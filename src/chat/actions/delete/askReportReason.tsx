import { Fragment } from "react";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import type { ChooseReason, ReportReason } from "../../model/actions/Reports.ts";
import styles from "./askReportReason.module.css";

/**
 * Lets the user choose among the reasons that Telegram offers for a report. It may take long to tell them: then they only
 * come up if the question that led to them is still open.
 */
export function askReportReason(isFirstOpen: () => boolean): ChooseReason {
  let isLatestOpen = isFirstOpen;
  return async (title, reasons, report) => {
    if (!isLatestOpen()) return false;
    let isOpen = true;
    const take = async (reason: ReportReason) => {
      isLatestOpen = () => isOpen;
      try {
        return await report(reason);
      } catch (error) {
        showFailure(error, "chatDeleteActionsFailed");
        return false;
      }
    };
    const isReported = await showAdaptiveSheet<boolean>(
      (close) => <Reasons title={title} reasons={reasons} take={take} onDone={() => close(true)} />,
      { label: title },
    );
    isOpen = false;
    return isReported ?? false;
  };
}

interface ReasonsProps {
  title: string;
  reasons: readonly ReportReason[];
  take: (reason: ReportReason) => Promise<boolean>;
  onDone: () => void;
}

function Reasons({ title, reasons, take, onDone }: ReasonsProps) {
  const { isBusy, run } = useDialogAction(take, onDone);
  return (
    <div className={styles.sheet} aria-busy={isBusy}>
      <h2 className={styles.title}>{title}</h2>
      {reasons.map((reason, index) => (
        <Fragment key={reason.id}>
          {index > 0 && <InsetDivider />}
          <DesktopClickable className={styles.row} onTap={() => run(reason)}>
            {reason.text}
          </DesktopClickable>
        </Fragment>
      ))}
    </div>
  );
}
