/*
 * Draws a proxy as a row to choose: a radio choice with a mark, the summary inside it and an
 * optional edit button beside it. The choice and the summary also work alone, for an option that
 * is no proxy or a proxy that is merely shown. Nothing here holds state; selection, progress, ping
 * and connection text come in as props.
 */
import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { type ProxyConfig, proxyKindNames } from "../../tdlib/connection/ProxyConfig.ts";
import text from "../../theme/text.module.css";
import styles from "./ProxyRow.module.css";
import type { Ping } from "./ProxyViewState.ts";

/**
 * Still good at exactly 400; from 401 on it is slow.
 */
const goodPingMs = 400;

interface ProxyChoiceProps {
  isSelected?: boolean;
  /** Being turned on. */
  isBusy?: boolean;
  onTap: () => void;
}

/** One of several choices, with a mark before the one that counts. */
export function ProxyChoice(props: ProxyChoiceProps & { children: ReactNode }) {
  const { isSelected = false, isBusy = false, onTap, children } = props;
  // The ring takes the place of the check mark while busy, though aria-checked goes on telling
  // whether the choice is selected.
  return (
    <Pressable className={styles.choice} role="radio" aria-checked={isSelected} onTap={onTap}>
      <span className={styles.mark}>
        {isBusy ? <ProgressRing size={18} /> : isSelected && <AppIcon icon="check" size={20} />}
      </span>
      {children}
    </Pressable>
  );
}

interface ProxyRowProps extends ProxySummaryProps, ProxyChoiceProps {
  onEdit?: () => void;
}

export function ProxyRow(props: ProxyRowProps) {
  const { proxy, ping, isSelected, isBusy, connection, onTap, onEdit } = props;
  const { l10n } = useL10n();
  // The pencil is a sibling of the choice, not inside it, so tapping it doesn't choose the proxy
  // as well.
  return (
    <div className={styles.row}>
      <ProxyChoice isSelected={isSelected} isBusy={isBusy} onTap={onTap}>
        <ProxySummary proxy={proxy} ping={ping} connection={connection} />
      </ProxyChoice>
      {onEdit && (
        <IconButton icon="pencil" label={l10n("proxyEditProxy")} size={20} target={44} onTap={onEdit} />
      )}
    </div>
  );
}

interface ProxySummaryProps {
  proxy: ProxyConfig;
  ping?: Ping;
  /** How the connection through it stands, as long as there is something to wait for. */
  connection?: string | null;
}

/** Where a proxy is, what it is, and how well it answers. */
export function ProxySummary({ proxy, ping, connection }: ProxySummaryProps) {
  const { l10n } = useL10n();
  // An IPv6 address has colons of its own; brackets keep the port apart, so a::b with port 443
  // reads [a::b]:443.
  const address = proxy.server.includes(":") ? `[${proxy.server}]` : proxy.server;
  return (
    <span className={classNames(text.lines, styles.texts)}>
      <span className={classNames(styles.server, text.body)}>
        {address}
        <wbr />
        <span className={styles.port}>:{proxy.port}</span>
      </span>
      <span className={classNames(styles.state, text.footnote)}>
        {proxyKindNames[proxy.kind]}
        {connection ? ` · ${l10n(connection)}` : <PingText ping={ping} />}
      </span>
    </span>
  );
}

/**
 * Undefined means never measured and shows nothing, while null means measured without an answer
 * and shows the failure text.
 */
function PingText({ ping }: { ping: Ping | undefined }) {
  const { l10n, t } = useL10n();
  if (ping === undefined) return null;
  if (ping === "pinging") return ` · ${l10n("proxyPinging")}`;
  // Null has to be sorted out first: compared as a number it would count as 0 and pass for good.
  // So null gives "none", 250 "good" and 900 "slow".
  const quality = ping === null ? "none" : ping <= goodPingMs ? "good" : "slow";
  return (
    <>
      {" · "}
      <span data-quality={quality}>
        {ping === null ? l10n("proxyPingFailed") : t("proxyPingMs", { value1: String(ping) })}
      </span>
    </>
  );
}
