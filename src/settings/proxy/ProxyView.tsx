import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { reportError } from "../../base/reportError.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { telegramLink } from "../../tdlib/telegramLink.ts";
import text from "../../theme/text.module.css";
import { ProxyChoice, ProxyRow } from "./ProxyRow.tsx";
import styles from "./ProxyView.module.css";
import { ProxyViewState } from "./ProxyViewState.ts";
import type { ListedProxy } from "./proxyRequests.ts";

/** Through which proxy the program reaches Telegram, if any. */
export function ProxyView(props: Pages["proxySettings"]["input"]) {
  const { fromLogin = false, showRescueGuide = false, showBack } = props;
  const { l10n, t } = useL10n();
  const { client, connection, links, platform, proxyAutoSwitch: autoSwitch, proxyCatalog } = useModels();
  const navigator = useNavigator();
  const [view] = useState(() => new ProxyViewState({ client, catalog: proxyCatalog }, fromLogin));
  useEffect(() => {
    view.load().catch(reportError);
    return () => view.dispose();
  }, [view]);
  const isAutomatic = useSelector(autoSwitch, ({ enabled }) => enabled);
  const { proxyBotName: bot } = platform.settings;

  const openRescue = async () => {
    await navigator.push("networkRescue", {}, "dialog");
    await view.reload();
  };
  const openEditor = async (listed?: ListedProxy) => {
    await navigator.push("proxyEdit", { listed, fromLogin });
    await view.load();
  };

  return (
    <SettingsPage
      title="proxyTitle"
      showBack={showBack}
      trailing={<IconButton icon="plus" label={l10n("proxyAddProxy")} onTap={() => void openEditor()} />}
    >
      {showRescueGuide && (
        <SettingsCard>
          <div className={styles.guide}>
            <p className={classNames(styles.guideText, text.body)}>{l10n("proxyGuideFromLogin")}</p>
            <Button kind="primary" onTap={() => void openRescue()}>
              {l10n("proxyRescueTitle")}
            </Button>
          </div>
        </SettingsCard>
      )}
      <SettingsCard>
        <SettingsSwitchRow
          title="proxyAutoSwitch"
          value={isAutomatic}
          onChange={(value) => void autoSwitch.setEnabled(value).catch(reportError)}
        />
        {!showRescueGuide && (
          <>
            <InsetDivider />
            <SettingsRow title="proxyRescueTitle" onTap={() => void openRescue()} />
          </>
        )}
      </SettingsCard>
      <OwnProxies view={view} connection={connection} onEdit={(listed) => void openEditor(listed)} />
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

function OwnProxies(props: {
  view: ProxyViewState;
  connection: ReturnType<typeof useModels>["connection"];
  onEdit: (listed: ListedProxy) => void;
}) {
  const { view, connection, onEdit } = props;
  const { l10n } = useL10n();
  useEveryChange(view);
  const waitingFor = useSelector(connection, ({ textKey }) => textKey);
  if (view.isLoading) return <ProgressRing size={24} />;
  return (
    <section className={styles.section}>
      <SettingsCard>
        <div role="radiogroup" aria-label={l10n("proxyTitle")}>
          <ProxyChoice
            isSelected={view.isOff}
            isBusy={view.choosing === ""}
            onTap={() => void view.turnOff()}
          >
            <span className={text.body}>{l10n("proxyDisabled")}</span>
          </ProxyChoice>
          {view.own.map((listed) => (
            <div key={`${listed.id} ${ProxyViewState.keyOf(listed.proxy)}`}>
              <InsetDivider inset={48} />
              <ProxyRow
                proxy={listed.proxy}
                ping={view.pingOf(listed.proxy)}
                isSelected={listed.isEnabled}
                isBusy={view.choosing === ProxyViewState.keyOf(listed.proxy)}
                connection={listed.isEnabled ? waitingFor : null}
                onTap={() => void view.turnOn(listed.proxy)}
                onEdit={() => onEdit(listed)}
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
    </section>
  );
}

function OfferedProxies({ view }: { view: ProxyViewState }) {
  const { l10n } = useL10n();
  useEveryChange(view);
  const { offers, offerState } = view;
  if (offerState === "none" || (offerState === "ready" && offers.length === 0)) return null;
  return (
    <SettingsCard>
      {offers.map((proxy, index) => (
        <div key={ProxyViewState.keyOf(proxy)}>
          {index > 0 && <InsetDivider inset={48} />}
          <ProxyRow
            proxy={proxy}
            ping={view.pingOf(proxy)}
            isBusy={view.choosing === ProxyViewState.keyOf(proxy)}
            onTap={() => void view.turnOn(proxy)}
          />
        </div>
      ))}
      {offers.length === 0 && (
        <div className={classNames(styles.notice, text.body)} role="status">
          {offerState === "loading" && <ProgressRing size={18} />}
          <span>{l10n(offerState === "loading" ? "proxyCatalogLoading" : "proxyCatalogFailed")}</span>
          {offerState === "failed" && (
            <Button onTap={() => void view.loadOffers()}>{l10n("proxyCatalogRetry")}</Button>
          )}
        </div>
      )}
    </SettingsCard>
  );
}

/** The lists are short, and nearly every change shows in them. */
function useEveryChange(view: ProxyViewState): void {
  useSelector(view, ({ revision }) => revision);
}
