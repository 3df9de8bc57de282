/*
 * Shows the terms with tiles for the documents behind them and a button to accept. Two tiles push
 * a page inside the app, the third opens an external address. Accepting runs the caller's
 * `onAccept`; the sheet doesn't close itself, so that is left to the caller.
 */
import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { DesktopClickable } from "../../components/pressable/DesktopClickable.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import styles from "./TermsSheet.module.css";

export function TermsSheet({ onAccept }: { onAccept: () => Promise<void> }) {
  const { l10n } = useL10n();
  const { platform } = useModels();
  const navigator = useNavigator();
  const { productDomain, telegramDomain } = platform.settings;
  // Without a product domain the caption is empty, but the tile still opens its document, which
  // doesn't depend on the domain.
  const ownAddress = (path: string) => (productDomain === "" ? "" : `${productDomain}/${path}`);
  const telegramTerms = `${telegramDomain}/tos`;
  return (
    <FrostedSurface blur="thick" cornerRadius="28px 28px 0 0" border className={styles.sheet}>
      <div className={styles.grabber} />
      <div className={styles.header}>
        <span aria-hidden className={styles.logo}>
          Z
        </span>
        <h2 className={styles.title}>{l10n("loginTermsTitle")}</h2>
        <AppIcon icon="shieldCheck" size={24} color="var(--color-secondary-label)" />
      </div>
      <div className={styles.body}>
        <p className={classNames(styles.text, text.body)}>{l10n("loginTermsBody")}</p>
        <LegalLinkTile
          title="aboutPrivacyPolicy"
          caption={ownAddress("privacy")}
          onTap={() => void navigator.push("legalDocument", { document: "privacy" })}
        />
        <LegalLinkTile
          title="aboutTermsOfService"
          caption={ownAddress("terms")}
          onTap={() => void navigator.push("legalDocument", { document: "terms" })}
        />
        <LegalLinkTile
          title="loginTermsOpenTelegram"
          caption={telegramTerms}
          onTap={() => platform.openExternal(`https://${telegramTerms}`).catch(showFailure)}
        />
      </div>
      <TermsAcceptButton onAccept={onAccept} />
    </FrostedSurface>
  );
}

/**
 * `title` is a localization key, while `caption` is shown as it is.
 */
function LegalLinkTile({ title, caption, onTap }: { title: string; caption: string; onTap: () => void }) {
  const { l10n } = useL10n();
  return (
    <DesktopClickable className={styles.tile} cornerRadius={14} onTap={onTap}>
      <AppIcon icon="article" size={19} color="var(--brand)" />
      <span className={classNames(styles.tileTitle, text.body)}>{l10n(title)}</span>
      <span className={classNames(styles.caption, text.caption)}>{caption}</span>
    </DesktopClickable>
  );
}

function TermsAcceptButton({ onAccept }: { onAccept: () => Promise<void> }) {
  const { l10n } = useL10n();
  const [isBusy, setBusy] = useState(false);
  const submit = async () => {
    // Set before the wait, so that the next render takes the tap handler away and a second tap
    // can't accept twice.
    setBusy(true);
    try {
      await onAccept();
    } catch (error) {
      // The error ends here, so the sheet stays open and the user can try again.
      showFailure(error);
    }
    // Runs after success too. If `onAccept` has closed the sheet by then, React ignores the
    // update.
    setBusy(false);
  };
  // The label stays the same while the ring replaces the text, so the button keeps its name for
  // screen readers.
  return (
    <Pressable
      className={classNames(styles.accept, text.bodyLarge)}
      label={l10n("loginTermsAccept")}
      aria-busy={isBusy}
      onTap={isBusy ? undefined : () => void submit()}
    >
      {isBusy ? <ProgressRing color="#fff" /> : l10n("loginTermsAccept")}
    </Pressable>
  );
}
