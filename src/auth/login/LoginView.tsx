import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ZelkLogo } from "../../components/icons/ZelkLogo.tsx";
import { ZelkWordmark } from "../../components/icons/ZelkWordmark.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { useBackHandler, useNavigator } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { showTelegramTermsSheet } from "../terms/showTelegramTermsSheet.tsx";
import { ConnectionLine } from "./ConnectionLine.tsx";
import { ErrorArea } from "./ErrorArea.tsx";
import { LoginActions } from "./LoginActions.tsx";
import styles from "./LoginView.module.css";
import { LoginViewState } from "./LoginViewState.ts";
import { showBackOptions } from "./showBackOptions.tsx";
import { LoginStep } from "./steps/LoginStep.tsx";
import { WithPrompt } from "./steps/Prompt.tsx";

/** Signing in to the active account slot, whatever Telegram asks for next. */
export function LoginView() {
  const { l10n } = useL10n();
  const models = useModels();
  const navigator = useNavigator();
  const [login] = useState(() => new LoginViewState(models, navigator));
  useEffect(() => {
    login.connect();
    return () => login.dispose();
  }, [login]);
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const canGoBack = useSelector(login, (state) => state.canGoBack);

  const isQrShown = () => login.shownStep.kind === "waitQrCode";
  const goBack = () => {
    if (isQrShown()) login.showPhoneEntry();
    else if (login.isAddingAccount && login.isPhoneEntryShown) login.leave();
    else void showBackOptions(login, models.accounts);
  };
  useBackHandler(() => {
    if (canGoBack) goBack();
    return canGoBack;
  });

  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <main className={styles.page}>
        {canGoBack && (
          <div className={styles.back}>
            <IconButton icon="back" label={l10n("commonBack")} size={26} target={46} onTap={goBack} />
          </div>
        )}
        <LoginActions login={login} />
        <div className={styles.scroll}>
          <header className={styles.header}>
            <ZelkLogo />
            <ZelkWordmark />
            <h1 className={classNames(styles.title, text.body)}>{l10n("loginTelegramAccountTitle")}</h1>
            <ConnectionLine />
          </header>
          {/* In a form, the Enter key presses the step's button. */}
          <form className={styles.step} onSubmit={(event) => event.preventDefault()}>
            <WithPrompt>
              <LoginStep login={login} />
            </WithPrompt>
            <ErrorArea login={login} />
          </form>
        </div>
        <Pressable
          className={classNames(styles.terms, text.callout)}
          onTap={() => void showTelegramTermsSheet()}
        >
          {l10n("loginTermsButton")}
        </Pressable>
      </main>
    </ChatWallpaperLayer>
  );
}
