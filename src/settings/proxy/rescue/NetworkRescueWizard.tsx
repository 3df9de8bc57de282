/*
 * Runs a ProxyRescue and shows how far it has come. The wizard owns the run: each attempt gets a
 * new ProxyRescue in an effect, and the cleanup disposes the previous one. Progress watches its
 * phase and derives icon, texts and buttons from it. After a success the page closes by itself;
 * otherwise the user can try again, choose a proxy by hand or close.
 */
import { useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { SettingsPage } from "../../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { useClosePage, useNavigator } from "../../../navigation/usePage.ts";
import text from "../../../theme/text.module.css";
import styles from "./NetworkRescueWizard.module.css";
import { ProxyRescue, type RescuePhase } from "./ProxyRescue.ts";

/** So long the good news stays on screen. */
const doneMs = 600;

/**
 * Keyed by the kind of phase, so a new kind doesn't compile until it has a text here.
 */
const phaseTexts: Readonly<Record<RescuePhase["kind"], string>> = {
  fetching: "proxyRescueFetching",
  pinging: "proxyRescuePinging",
  enabling: "proxyRescueEnabling",
  waiting: "proxyRescueWaiting",
  empty: "proxyRescueEmpty",
  unreachable: "proxyRescueUnreachable",
  failed: "proxyRescueFailed",
  done: "proxyRescueDone",
};

/** Looks for a working proxy at once; the page's result is true when one was turned on. */
export function NetworkRescueWizard() {
  const close = useClosePage();
  const { client, proxies, proxyCatalog } = useModels();
  const [attempt, setAttempt] = useState(0);
  // The timer fires long after its effect ran and must call the close function of the latest
  // render. As a dependency of the effect, a changed close would dispose the rescue and start it
  // over.
  const latestClose = useRef(close);
  latestClose.current = close;
  const [rescue, setRescue] = useState<ProxyRescue | null>(null);
  // Raising `attempt` is all a retry does: the cleanup disposes the old run, then a new one starts
  // from the beginning.
  useEffect(() => {
    const next = new ProxyRescue({ client, proxies, catalog: proxyCatalog });
    let timer: ReturnType<typeof setTimeout> | undefined;
    setRescue(next);
    // When it isn't done the page stays open, and the final phase tells why.
    void next.run().then((isDone) => {
      if (isDone) timer = setTimeout(() => latestClose.current(true), doneMs);
    });
    // Leaving within the 600 ms also cancels the timer, so a page that is already gone isn't
    // closed again.
    return () => {
      clearTimeout(timer);
      next.dispose();
    };
  }, [client, proxies, proxyCatalog, attempt]);
  // There is no rescue on the first render, because the effect that creates it runs afterwards.
  return (
    <SettingsPage title="proxyRescueTitle">
      {rescue && <Progress rescue={rescue} onRetry={() => setAttempt(attempt + 1)} />}
    </SettingsPage>
  );
}

function Progress({ rescue, onRetry }: { rescue: ProxyRescue; onRetry: () => void }) {
  const { l10n, t } = useL10n();
  const close = useClosePage();
  const navigator = useNavigator();
  const phase = useSelector(rescue, (model) => model.phase);
  const isDone = phase.kind === "done";
  // The final phases are listed by hand. A new one missing here would keep the ring turning and
  // show no buttons.
  const isOver = isDone || phase.kind === "empty" || phase.kind === "unreachable" || phase.kind === "failed";
  // Server and time are read only in the done phase; the other final phases share one hint,
  // whatever went wrong.
  const detail = isDone
    ? t("proxyRescueDoneDetail", { server: phase.server, ms: String(phase.ms) })
    : l10n(isOver ? "proxyRescueFailedHint" : "proxyRescueWorking");
  // Opens the settings on top of this page, with the rescue card shown and the bot's row hidden.
  const chooseProxy = () => void navigator.push("proxySettings", { fromLogin: true, showRescueGuide: true });
  return (
    <div className={styles.progress}>
      <div className={styles.state} role="status">
        {isDone && <AppIcon icon="checkCircleSolid" size={56} color="var(--online-dot)" />}
        {isOver && !isDone && <AppIcon icon="warningCircle" size={56} color="var(--color-secondary-label)" />}
        {!isOver && <ProgressRing size={52} stroke={3} />}
        <h2 className={classNames(styles.phase, text.title)}>{l10n(phaseTexts[phase.kind])}</h2>
        <p className={classNames(styles.detail, text.callout)}>{detail}</p>
      </div>
      {isOver && !isDone && (
        <div className={styles.buttons}>
          <Button kind="primary" onTap={onRetry}>
            {l10n("commonTryAgain")}
          </Button>
          <Button onTap={chooseProxy}>{l10n("proxyRescueManual")}</Button>
          <Button onTap={() => close()}>{l10n("proxyRescueClose")}</Button>
        </div>
      )}
    </div>
  );
}
