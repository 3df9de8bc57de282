/*
 * Fills the page while an account is on its way in or out. It gathers errors from the accounts and
 * from the sign-in: a message leads to `OpenErrorNotice`, otherwise progress and the state of the
 * connection are shown. During a log-out, `WayOut` adds a button after a while.
 */
import { useEffect, useState } from "react";
import { signInRefusalText } from "../auth/authErrors.ts";
import { ConnectionLine } from "../auth/login/ConnectionLine.tsx";
import { useSelector } from "../base/useSelector.ts";
import { Button } from "../components/controls/Button.tsx";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { ZelkLogo } from "../components/icons/ZelkLogo.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useModels } from "../models/useModels.ts";
import { OpenErrorNotice } from "./OpenErrorNotice.tsx";
import styles from "./SplashView.module.css";

/** Telegram must confirm a log-out, which can take for ever without a network. */
const patienceMs = 10_000;

/** Shown while an account is being opened or logged out. */
export function SplashView() {
  const { auth, accounts } = useModels();
  const error = useSelector(accounts, (model) => model.openError);
  const startError = useSelector(auth, (model) => model.errorText);
  const isLoggingOut = useSelector(auth, (model) => model.step.kind === "loggingOut");
  // An error from opening the account goes before one from the start. Its raw message is kept for
  // the test on credentials below, since the text for the user need not contain a name such as
  // `API_ID_INVALID`.
  const message = error ? signInRefusalText(error) : startError;
  return (
    <div className={styles.page}>
      <ZelkLogo />
      <div className={styles.below}>
        {message ? (
          <OpenErrorNotice
            message={message}
            isAboutCredentials={/api_(id|hash)/i.test(error?.message ?? message)}
          />
        ) : (
          <>
            <ProgressRing size={22} />
            <ConnectionLine />
            {isLoggingOut && <WayOut />}
          </>
        )}
      </div>
    </div>
  );
}

/**
 * Mounted only during a log-out without an error message, so its patience is counted from then and
 * starts afresh if it is mounted again.
 */
function WayOut() {
  const { l10n } = useL10n();
  const { accounts, auth } = useModels();
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    // Cleared on unmounting, so a log-out that finishes in time never brings up the button.
    const timer = setTimeout(() => setLate(true), patienceMs);
    return () => clearTimeout(timer);
  }, []);
  if (!isLate) return null;
  return <Button onTap={() => accounts.restartLogin(auth)}>{l10n("loginTelegramAccountTitle")}</Button>;
}
