import { useLayoutEffect, useState } from "react";
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { Button } from "../components/controls/Button.tsx";
import { ButtonRow } from "../components/controls/ButtonRow.tsx";
import { Choices } from "../components/controls/Choices.tsx";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import { backDispatcher } from "../navigation/BackDispatcher.ts";
import type { Pages } from "../navigation/Pages.ts";
import { useNavigator } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import { summaryCardContent } from "./card/SummaryCardContent.ts";
import { SummaryShareCard } from "./card/SummaryShareCard.tsx";
import { SummaryApiException, summaryFailureText } from "./SummaryApiException.ts";
import { SummaryExits } from "./SummaryExits.tsx";
import { rangeLabels, SummarySession } from "./SummarySession.ts";
import styles from "./SummarySheet.module.css";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

const ranges = Object.keys(rangeLabels) as SummaryTimeRange[];
/** Shown where the build has no service: that of a language model on the user's own machine. */
const exampleUrl = "http://localhost:11434/v1";

/** What a chat was about lately. */
export function SummarySheet(chat: Pages["chatSummary"]["input"]) {
  const { l10n } = useL10n();
  const session = useSummarySession(chat);
  const navigator = useNavigator();
  const openSettings = async () => {
    await navigator.push("summarySettings", {});
    void session.run(true);
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <div className={styles.titles}>
        <h2 className={text.title}>{l10n("summarySheetTitle")}</h2>
        <span dir="auto" className={classNames(text.footnote, text.oneLine)}>
          {chat.title}
        </span>
      </div>
      <Choices role="radiogroup" aria-label={l10n("summarySheetTitle")} className={styles.ranges}>
        {ranges.map((range) => (
          <Pressable
            key={range}
            role="radio"
            aria-checked={range === session.range}
            aria-disabled={session.isLoading || undefined}
            className={classNames(text.footnote, styles.range)}
            onTap={() => session.choose(range)}
          >
            {l10n(rangeLabels[range])}
          </Pressable>
        ))}
      </Choices>
      <div className={styles.body} aria-live="polite">
        <SummaryBody session={session} title={chat.title} />
      </div>
      <SummaryButtons session={session} title={chat.title} onOpenSettings={() => void openSettings()} />
    </div>
  );
}

/** It ends with the sheet, and the request with it. */
function useSummarySession(chat: Pages["chatSummary"]["input"]): SummarySession {
  const account = useAccount();
  const { summaries, platform } = useModels();
  const [session] = useState(() => {
    return new SummarySession({ chat, account, summaries, http: platform.http });
  });
  useSelector(session, (model) => model.revision);
  // Before anything is seen: its buttons are for when it has ended.
  useLayoutEffect(() => {
    void session.run();
    return () => session.stop();
  }, [session]);
  return session;
}

function SummaryBody({ session, title }: { session: SummarySession; title: string }) {
  const { l10n } = useL10n();
  const { result, error, range } = session;
  if (session.isLoading) {
    return (
      <div className={styles.note}>
        <ProgressRing />
        <span>{l10n("summaryGenerating")}</span>
      </div>
    );
  }
  return (
    <>
      {error !== null && <Failure session={session} />}
      {result && (
        <>
          {session.isSparse && (
            <p className={classNames(text.footnote, styles.sparse)}>{l10n("summarySparseRange")}</p>
          )}
          <SummaryShareCard content={summaryCardContent(result, title, l10n(rangeLabels[range]))} />
        </>
      )}
    </>
  );
}

/** Why there is no summary, or no newer one. */
function Failure({ session }: { session: SummarySession }) {
  const { l10n } = useL10n();
  const { platform, summaries } = useModels();
  const { error, isUnconfigured } = session;
  if (!isUnconfigured) return <p className={styles.note}>{summaryFailureText(error)}</p>;
  if (!summaries.enabled) return <p className={styles.note}>{l10n("summarySettingsEnable")}</p>;
  return (
    <div className={styles.note}>
      <strong>{l10n("summaryNeedSetup")}</strong>
      <span>{l10n("summarySetupHint")}</span>
      <code>{platform.settings.summaryUrl || exampleUrl}</code>
    </div>
  );
}

interface SummaryButtonsProps {
  session: SummarySession;
  title: string;
  onOpenSettings: () => void;
}

function SummaryButtons({ session, title, onOpenSettings }: SummaryButtonsProps) {
  const { l10n } = useL10n();
  const { result, error, range } = session;
  const isEmpty = error instanceof SummaryApiException && error.code === "empty";
  if (session.isLoading) {
    return (
      <ButtonRow>
        <Button onTap={() => session.stop()}>{l10n("downloadManagerCancel")}</Button>
      </ButtonRow>
    );
  }
  const settings = (
    <Button kind="primary" onTap={onOpenSettings}>
      {l10n("summaryOpenSettings")}
    </Button>
  );
  if (session.isUnconfigured && !result) return <ButtonRow>{settings}</ButtonRow>;
  const needsSettings = error !== null && !isEmpty;
  return (
    <>
      {result && <SummaryExits result={result} title={title} rangeLabel={l10n(rangeLabels[range])} />}
      <ButtonRow>
        <Button onTap={() => void session.run(true)}>{l10n("summaryRetry")}</Button>
        {needsSettings && settings}
        {!needsSettings && !result && (
          <Button kind="primary" onTap={() => backDispatcher.back()}>
            {l10n("proxyRescueClose")}
          </Button>
        )}
      </ButtonRow>
    </>
  );
}
