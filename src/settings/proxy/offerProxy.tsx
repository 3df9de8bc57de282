/*
 * Leads a proxy from a link through check, question and use, in that order. Nothing is sent
 * through the proxy or stored before the user agrees. A proxy that doesn't parse ends in a toast,
 * a refusal ends silently, and a failure to turn it on is shown to the user.
 */
import { classNames } from "../../base/classNames.ts";
import { AnswerButtons } from "../../components/overlay/AnswerButtons.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Proxies } from "../../tdlib/connection/Proxies.ts";
import type { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxy } from "../../tdlib/connection/parseProxy.ts";
import text from "../../theme/text.module.css";
import styles from "./offerProxy.module.css";
import { ProxySummary } from "./ProxyRow.tsx";

/** Asks whether to use a proxy that a link described, and does so when the user agrees. */
export async function offerProxy(proxies: Proxies, linked: ProxyConfig): Promise<void> {
  // The link's proxy passes the same parser as the form's input, and from here on the parsed
  // result is used, not what came in.
  const proxy = parseProxy(linked);
  if (!proxy) {
    showToast("proxyAddFailed");
    return;
  }
  // The sheet's close function doubles as the answer callback, so the tapped button's boolean
  // becomes the awaited value. Anything falsy counts as no.
  const isWanted = await showAdaptiveSheet<boolean>((close) => <ProxyOffer proxy={proxy} onAnswer={close} />);
  if (!isWanted) return;
  try {
    await proxies.use(proxy);
  } catch (error) {
    showFailure(error, "proxyAddFailed");
  }
}

/**
 * The summary gets neither ping nor connection, so only the address and the kind appear.
 */
function ProxyOffer(props: { proxy: ProxyConfig; onAnswer: (isWanted: boolean) => void }) {
  const { proxy, onAnswer } = props;
  const { l10n } = useL10n();
  return (
    <div className={styles.offer}>
      <h2 className={classNames(styles.title, text.title)}>{l10n("proxyTitle")}</h2>
      <p className={classNames(styles.prompt, text.callout)}>{l10n("proxyLinkPrompt")}</p>
      <div className={styles.proxy}>
        {/* Not even pinged yet: its owner would learn this machine's address. */}
        <ProxySummary proxy={proxy} />
      </div>
      <AnswerButtons confirmText="proxyAddProxy" asker="other" onAnswer={onAnswer} />
    </div>
  );
}
