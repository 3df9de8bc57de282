/*
 * Shows the proxy settings: the automatic switch, the way to the rescue page, the user's own
 * proxies and the offered ones. The page makes one ProxyViewState, connects it once mounted and
 * disposes it at the end; both lists read from it and hand taps back to it. They render again
 * whenever its revision moves. What the connection is waiting for comes from a separate model and
 * appears at the proxy in force.
 */
import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import { telegramLink } from "../../tdlib/telegramLink.ts";
import text from "../../theme/text.module.css";
import { ProxyChoice, ProxyRow } from "./ProxyRow.tsx";
import styles from "./ProxyView.module.css";
import { ProxyViewState } from "./ProxyViewState.ts";

/** Through which proxy the program reaches Telegram, if any. */
export function ProxyView(props: Pages["proxySettings"]["input"]) {
  // With showRescueGuide the way to the rescue page is a card with a button at the top, and the
  // plain row further down is left out, so it is offered once. fromLogin hides the row for the
  // bot.
  const { fromLogin = false, showRescueGuide = false, showBack } = props;
  const { l10n, t } = useL10n();
  const models = useModels();
  const { connection, links, platform, proxies, proxyAutoSwitch: autoSwitch, proxyCatalog } = models;
  const navigator = useNavigator();
  // Made in the state initializer so that it outlasts renders. A new one on each render would lose
  // the pings, the offers and the choice under way.
  const [view] = useState(() => new ProxyViewState({ proxies, catalog: proxyCatalog }));
  // Connecting subscribes to the proxies, pings those without a result and loads the offers, so it
  // belongs in an effect and not in the render. Disposing ends the subscription, and the ping
  // workers stop after the ping they are waiting for.
  useEffect(() => {
    view.connect();
    return () => view.dispose();
  }, [view]);
  // Selects the one value the page needs from the switch's model.
  const isAutomatic = useSelector(autoSwitch, ({ enabled }) => enabled);
  const { proxyBotName: bot } = platform.settings;

  // The rescue page closes with true when it turned on a proxy. That result is dropped here, as
  // the lists follow the proxies themselves.
  const openRescue = () => void navigator.push("networkRescue", {}, "dialog");
  // Called without a proxy it opens an empty form for a new one; a row's pencil passes its own
  // proxy.
  const openEditor = (proxy?: ProxyConfig) => void navigator.push("proxyEdit", { proxy });

  return (
    <SettingsPage
      title="proxyTitle"
      showBack={showBack}
      trailing={<IconButton icon="plus" label={l10n("proxyAddProxy")} onTap={() => openEditor()} />}
    >
      {showRescueGuide && (
        <SettingsCard>
          <div className={styles.guide}>
            <p className={classNames(styles.guideText, text.body)}>{l10n("proxyGuideFromLogin")}</p>
            <Button kind="primary" onTap={openRescue}>
              {l10n("proxyRescueTitle")}
            </Button>
          </div>
        </SettingsCard>
      )}
      <SettingsCard>
        <SettingsSwitchRow
          title="proxyAutoSwitch"
          value={isAutomatic}
          onChange={(value) => void autoSwitch.setEnabled(value).catch(showFailure)}
        />
        {!showRescueGuide && (
          <>
            <InsetDivider />
            <SettingsRow title="proxyRescueTitle" onTap={openRescue} />
          </>
        )}
      </SettingsCard>
      <OwnProxies view={view} connection={connection} onEdit={openEditor} />
      <OfferedProxies view={view} />
      {!fromLogin && bot !== "" && (
        <SettingsCard>
          <SettingsRow
            title={t("proxyBotPromo", { value1: `@${bot}` })}
            onTap={() => void links.open(navigator, telegramLink(bot))}
          />
        </SettingsCard>
      )}
    </SettingsPage>
  );
}

/**
 * The user's proxies as one radio group, headed by the choice of none. Null stands for that choice
 * in isChosen, isBusy and choose alike, so the first row works just as the others do.
 */
function OwnProxies(props: {
  view: ProxyViewState;
  connection: ReturnType<typeof useModels>["connection"];
  onEdit: (proxy: ProxyConfig) => void;
}) {
  const { view, connection, onEdit } = props;
  const { l10n } = useL10n();
  useEveryChange(view);
  // Only the row of the proxy in force gets this text. The others get null and so show their ping.
  const waitingFor = useSelector(connection, ({ textKey }) => textKey);
  // The hint and the refresh button also speak for the offered proxies, as pingAgain measures both
  // lists: with no proxy of one's own and three offers, the ping hint shows and not the text for
  // an empty list.
  return (
    <section className={styles.section}>
      <SettingsCard>
        <div role="radiogroup" aria-label={l10n("proxyTitle")}>
          <ProxyChoice
            isSelected={view.isChosen(null)}
            isBusy={view.isBusy(null)}
            onTap={() => void view.choose(null)}
          >
            <span className={text.body}>{l10n("proxyDisabled")}</span>
          </ProxyChoice>
          {view.own.map((proxy) => (
            <div key={ProxyViewState.keyOf(proxy)}>
              <InsetDivider inset={48} />
              <ProxyRow
                proxy={proxy}
                ping={view.pingOf(proxy)}
                isSelected={view.isChosen(proxy)}
                isBusy={view.isBusy(proxy)}
                connection={view.isInForce(proxy) ? waitingFor : null}
                onTap={() => void view.choose(proxy)}
                onEdit={() => onEdit(proxy)}
              />
            </div>
          ))}
        </div>
      </SettingsCard>
      <div className={styles.hint}>
        <span className={text.footnote}>
          {l10n(view.own.length + view.offers.length > 0 ? "proxyPingHint" : "proxyEmptyList")}
        </span>
        {view.own.length + view.offers.length > 0 && (
          <IconButton
            icon="refresh"
            size={18}
            label={l10n("proxyRefreshPing")}
            onTap={() => void view.pingAgain()}
          />
        )}
      </div>
      <p className={classNames(styles.reach, text.footnote)}>{l10n("proxyReach")}</p>
    </section>
  );
}

/**
 * Proxies from the catalogue that the user doesn't have yet. The view filters out those already in
 * the own list, so an offer moves there once it has been added. That is why these rows have
 * neither a selected state nor a pencil.
 */
function OfferedProxies({ view }: { view: ProxyViewState }) {
  const { l10n } = useL10n();
  useEveryChange(view);
  const { offers, offerState } = view;
  // The state is "none" until loading starts, and stays so when the catalogue isn't available.
  // "ready" without offers also covers a user who already has them all.
  if (offerState === "none" || (offerState === "ready" && offers.length === 0)) return null;
  // Offers at hand are shown even while newer ones load, so the notice appears only for an empty
  // list: a ring while loading, or a button to try again after a failure.
  return (
    <SettingsCard>
      {offers.map((proxy, index) => (
        <div key={ProxyViewState.keyOf(proxy)}>
          {index > 0 && <InsetDivider inset={48} />}
          <ProxyRow
            proxy={proxy}
            ping={view.pingOf(proxy)}
            isBusy={view.isBusy(proxy)}
            onTap={() => void view.choose(proxy)}
          />
        </div>
      ))}
      {offers.length === 0 && (
        <div className={classNames(styles.notice, text.body)} role="status">
          {offerState === "loading" && <ProgressRing size={18} />}
          <span>{l10n(offerState === "loading" ? "proxyCatalogLoading" : "proxyCatalogFailed")}</span>
          {offerState === "failed" && (
            <Button onTap={() => void view.loadOffers()}>{l10n("commonTryAgain")}</Button>
          )}
        </div>
      )}
    </SettingsCard>
  );
}

/** The lists are short, and nearly every change shows in them. */
function useEveryChange(view: ProxyViewState): void {
  // The view raises its revision before it tells its listeners, so each notification brings a new
  // number, say 5 and then 6, even if only a ping inside its map has changed.
  useSelector(view, ({ revision }) => revision);
}
