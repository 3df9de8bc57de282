/*
 * Shows why an account didn't open, together with the ways to go on. Trying again is possible in
 * any case; entering API credentials is offered when the caller says that the error is about them,
 * and switching when another account is configured.
 */
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { Button } from "../components/controls/Button.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useModels } from "../models/useModels.ts";
import { useNavigator } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import styles from "./SplashView.module.css";

/** The account can't be opened: why, and what the user can do about it. */
export function OpenErrorNotice(props: { message: string; isAboutCredentials: boolean }) {
  const { message, isAboutCredentials } = props;
  const { l10n } = useL10n();
  const { accounts, auth, client } = useModels();
  const navigator = useNavigator();
  // The first configured slot besides the active one: with slots 0, 1 and 2 and 0 active, that is
  // 1. With a single account it is undefined, and the button stays away.
  const other = useSelector(accounts, ({ activeSlot }) =>
    client.configuredSlots.find((slot) => slot !== activeSlot),
  );
  const configureApi = async () => {
    // Opening the account is tried again only if the dialog ends with a truthy result; otherwise
    // the notice stays as it was.
    if (await navigator.push("apiCredentials", {}, "dialog")) await auth.reloadAuthState();
  };
  return (
    <div role="alert" className={styles.notice}>
      <h1 className={classNames(styles.title, text.title)}>{l10n("loginAccountOpenFailed")}</h1>
      <p className={classNames(styles.message, text.callout)}>{message}</p>
      <Button kind="primary" onTap={() => void auth.reloadAuthState()}>
        {l10n("commonTryAgain")}
      </Button>
      {isAboutCredentials && (
        <Button onTap={() => void configureApi()}>{l10n("loginConfigureCustomApi")}</Button>
      )}
      {other !== undefined && (
        <Button onTap={() => accounts.switchTo(other, auth)}>{l10n("loginSwitchAccount")}</Button>
      )}
    </div>
  );
}
