/*
 * Tells below the list of packs whether a pack is being loaded or failed to come, and offers
 * another try. One state is worked out from four fields of the controller, and the text, the ring
 * and the button all hang on that state. A retry calls the controller's refresh, and the view then
 * follows whatever the fields become.
 */
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { TelegramLanguageController } from "../../l10n/telegram/TelegramLanguageController.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./PackLoading.module.css";

/** That a language pack is on its way, or didn't come. It stays in sight below a long list. */
export function PackLoading({ language }: { language: TelegramLanguageController }) {
  const { l10n } = useL10n();
  const state = useSelector(language, stateOf);
  // The status element stays in the page when there is nothing to tell, since screen readers
  // announce changes more dependably in a live region that was there before its text.
  return (
    <div role="status" className={styles.floating}>
      {state !== "done" && (
        <FrostedSurface
          blur="thick"
          cornerRadius={22}
          border
          shadow
          className={classNames(styles.state, text.callout)}
        >
          {state === "loading" && <ProgressRing size={18} />}
          <span className={styles.text} data-failed={state === "failed" || undefined}>
            {l10n(state === "loading" ? "languageTelegramLoading" : "languageTelegramLoadFailed")}
          </span>
          {state === "failed" && (
            <Pressable className={styles.retry} onTap={() => void language.refresh().catch(showFailure)}>
              {l10n("commonTryAgain")}
            </Pressable>
          )}
        </FrostedSurface>
      )}
    </div>
  );
}

/** A pack that Telegram never sent leaves no error: then another one than the chosen is in use. */
function stateOf(language: TelegramLanguageController): "loading" | "failed" | "done" {
  const { isLoading, lastError, selectedPackId, activePackId } = language;
  // Loading is asked about first, so a retry shows the ring even if the last error is still set.
  if (isLoading) return "loading";
  // With nothing chosen, whichever pack is active will do, as the comparison is then with itself.
  // If "de" is chosen while "en" is active, this is false and the state is "failed", even without
  // an error.
  const isHere = activePackId !== null && (selectedPackId ?? activePackId) === activePackId;
  return lastError === null && isHere ? "done" : "failed";
}
