/*
 * Shows a dialog with a few features, each leading to its page, and remembers that it has been
 * shown. `start` sets a timer, after which `show` checks the stored flag, waits for a quiet moment
 * and opens `FeatureList` as a modal. The list reports the tapped feature, or nothing, through the
 * modal's `close`, and `show` then opens the page that belongs to it.
 */
import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { showModal } from "../../components/overlay/Modal.ts";
import { Hoverable } from "../../components/pressable/Hoverable.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import text from "../../theme/text.module.css";
import styles from "./GrowthFeaturesPrompt.module.css";

const seenKey = "growthFeatures.promptSeen";
const delayMs = 3000;

/**
 * `titleKey` also serves as the React key in the list, so no two features may share it.
 */
interface Feature {
  readonly color: string;
  readonly icon: AppIconName;
  readonly titleKey: TextKey;
  readonly subtitleKey: TextKey;
  readonly page: PageRef;
}

const features: readonly Feature[] = [
  {
    color: "#34c759",
    icon: "broom",
    titleKey: "cleanModeTitle",
    subtitleKey: "growthPromptClean",
    page: pageRef("featureSettings", {}),
  },
  {
    color: "#007aff",
    icon: "proxy",
    titleKey: "proxyTitle",
    subtitleKey: "growthPromptProxy",
    page: pageRef("networkRescue", {}),
  },
  {
    color: "#af52de",
    icon: "sparkle",
    titleKey: "summarySettingsTitle",
    subtitleKey: "growthPromptSummary",
    page: pageRef("summarySettings", {}),
  },
];

/** Points out, once, what the program can do beyond other clients: as soon as all of it is there to be tried. */
export class GrowthFeaturesPrompt {
  /**
   * Lasts only as long as this object and merely prevents a second timer. What keeps the dialog
   * from returning at the next launch is the flag under `seenKey`.
   */
  private isStarted = false;

  constructor(private readonly untilQuiet: () => Promise<void>) {}

  start(preferences: Preferences): void {
    if (this.isStarted) return;
    this.isStarted = true;
    setTimeout(() => void this.show(preferences), delayMs);
  }

  private async show(preferences: Preferences): Promise<void> {
    // Looked up before the wait, so whoever has seen the dialog doesn't keep `quietMoment`
    // checking in vain.
    if (preferences.getBool(seenKey)) return;
    await this.untilQuiet();
    const chosen = await showModal<Feature>("dialog", (close) => <FeatureList onChoose={close} />);
    // Written only after the dialog has closed, whatever the choice: "later" counts as seen too.
    // If the program ends while the dialog is still open, it appears again next time.
    remember(preferences, seenKey, true);
    if (chosen) void appNavigator.open(chosen.page, "dialog");
  }
}

/**
 * Calling `onChoose` without a feature means "later": the dialog closes and no page opens.
 */
function FeatureList({ onChoose }: { onChoose: (feature?: Feature) => void }) {
  const { l10n } = useL10n();
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="22px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n("growthPromptTitle")}</h2>
      <p className={classNames(text.footnote, styles.body)}>{l10n("growthPromptBody")}</p>
      {features.map((feature) => (
        <Hoverable
          key={feature.titleKey}
          className={styles.feature}
          cornerRadius={16}
          onTap={() => onChoose(feature)}
        >
          <span className={styles.icon} style={{ color: feature.color }}>
            <AppIcon icon={feature.icon} size={20} />
          </span>
          <span className={classNames(text.lines, styles.texts)}>
            <span className={classNames(text.body, styles.name)}>{l10n(feature.titleKey)}</span>
            <span className={classNames(text.footnote, styles.subtitle)}>{l10n(feature.subtitleKey)}</span>
          </span>
          <AppIcon icon="chevronRight" size={17} color="var(--color-tertiary-label)" />
        </Hoverable>
      ))}
      <Button className={styles.later} onTap={() => onChoose()}>
        {l10n("growthPromptLater")}
      </Button>
    </FrostedSurface>
  );
}
