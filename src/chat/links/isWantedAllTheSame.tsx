import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import styles from "./isWantedAllTheSame.module.css";
import { shownAddress } from "./shownAddress.ts";

/** Asks about a link whose words name another address than its own. */
export function isWantedAllTheSame(link: string): Promise<boolean> {
  const [before, site, rest] = shownAddress(link);
  return confirmDialog({
    title: "linkHandlerElsewhereTitle",
    message: (
      <>
        {AppStrings.t("linkHandlerElsewhere")}
        <bdi dir="ltr" className={styles.address}>
          {before}
          <strong>{site}</strong>
          {rest}
        </bdi>
      </>
    ),
    confirmText: "miniAppOpen",
    asker: "other",
  });
}
