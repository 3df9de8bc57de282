import { useEffect } from "react";
import type { session } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useReturn } from "../../components/useReturn.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { named } from "../../l10n/named.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import { ActiveSessions } from "./ActiveSessions.ts";
import styles from "./ActiveSessionsView.module.css";
import { InactivityRow } from "./InactivityRow.tsx";
import { SessionRow } from "./SessionRow.tsx";
import { sessionTitle } from "./sessionTitle.ts";

/** On which devices the user is signed in. Others can be signed out from here, and new ones let in. */
export function ActiveSessionsView() {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const navigator = useNavigator();
  const sessions = ActiveSessions.of(td);
  useEffect(() => void sessions.load().catch(showFailure), [sessions]);
  // Nobody has asked for it: what is known stays when it fails.
  useReturn(() => void sessions.load().catch(() => {}));
  const state = useSelector(sessions, (model) => model.state);

  const scan = async () => {
    if (await navigator.push("qrLoginScanner", {})) await sessions.load().catch(showFailure);
  };
  return (
    <SettingsPage
      title="privacyLoggedInDevices"
      trailing={<IconButton icon="qrCode" label={l10n("privacyScanLoginQr")} onTap={() => void scan()} />}
    >
      <SettingsCard>
        <SettingsRow
          title="privacyScanLoginQr"
          leading={<AppIcon icon="qrCode" size={22} color="var(--brand)" />}
          onTap={() => void scan()}
        />
      </SettingsCard>
      {state === "loading" && <ProgressRing size={24} />}
      {state === "failed" && <LoadFailure error={sessions.error} onRetry={() => void sessions.load()} />}
      {state === "loaded" && <KnownSessions sessions={sessions} />}
    </SettingsPage>
  );
}

function KnownSessions({ sessions }: { sessions: ActiveSessions }) {
  const { l10n } = useL10n();
  const { current, others, ending } = useSelector(
    sessions,
    ({ current, others, ending }) => ({ current, others, ending }),
    shallowEqual,
  );
  const areAllEnding = others.every(({ id }) => ending.has(id));
  return (
    <>
      {current && (
        <SettingsSection title="privacyCurrentDevice">
          <ul className={styles.list} aria-label={l10n("privacyCurrentDevice")}>
            <li>
              <SessionRow session={current} />
            </li>
          </ul>
        </SettingsSection>
      )}
      {others.length > 0 && (
        <SettingsCard>
          <Pressable
            className={classNames(styles.endOthers, text.body)}
            aria-busy={areAllEnding || undefined}
            onTap={() => void (areAllEnding || endOthers(sessions).catch(showFailure))}
          >
            {l10n("privacyTerminateAllOtherSessions")}
          </Pressable>
        </SettingsCard>
      )}
      <SettingsSection title="privacyOtherDevices">
        {others.length > 0 ? (
          <ul className={styles.list} aria-label={l10n("privacyOtherDevices")}>
            {others.map((other, index) => (
              <li key={other.id}>
                {index > 0 && <InsetDivider />}
                <SessionRow
                  session={other}
                  isEnding={ending.has(other.id)}
                  onEnd={() => void end(sessions, other).catch(showFailure)}
                />
              </li>
            ))}
          </ul>
        ) : (
          <p className={classNames(styles.none, text.body)}>{l10n("privacyNoOtherDevices")}</p>
        )}
      </SettingsSection>
      <InactivityRow />
    </>
  );
}

async function end(sessions: ActiveSessions, session: session): Promise<void> {
  // The same program may run on several devices, this one among them.
  const names = [sessionTitle(session), session.device_model].filter(Boolean).map(named).join(" · ");
  const isMeant = await confirmDialog({
    title: "privacyTerminateSessionQuestion",
    message: AppStrings.t("privacyTerminateSessionMessage", { value1: names }),
    confirmText: "privacyTerminateSession",
    destructive: true,
  });
  if (isMeant) await sessions.end(session);
}

async function endOthers(sessions: ActiveSessions): Promise<void> {
  const title = "privacyTerminateAllOtherSessions";
  if (await confirmDialog({ title, confirmText: title, destructive: true })) await sessions.endOthers();
}
