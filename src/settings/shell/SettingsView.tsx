import { Fragment } from "react";
import { confirmLogOut } from "../../components/overlay/confirmLogOut.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsBadge } from "../../components/settings/SettingsBadge.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsDangerCard } from "../../components/settings/SettingsDangerCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import type { PageName, PageRef } from "../../navigation/Pages.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { AppVersion } from "../../platform/AppVersion.ts";
import { settingsEntries } from "./settingsEntries.ts";

interface SettingsListProps {
  onOpen: (page: PageRef) => void;
  /** What is shown beside the list; null where nothing is yet, absent where pages cover the list. */
  current?: PageName | null;
  /** Instead of closing the list. */
  onBack?: () => void;
}

export function SettingsView({ onOpen, current, onBack }: SettingsListProps) {
  const texts = useTelegramText();
  const { accounts, auth } = useModels();
  const isDecoy = useIsDecoy();
  const close = useClosePage();
  const { td, people } = useAccount();
  const logOut = async () => {
    if (!(await confirmLogOut(people.nameOf(people.myId)))) return;
    close();
    accounts.logOutAccount(td.slot, auth).catch(showFailure);
  };
  // The profile is nobody's business who came in with the decoy PIN, and the account isn't theirs to log out.
  const groups = settingsEntries.filter(([first]) => !isDecoy || first?.page.name !== "editProfile");
  return (
    <SettingsPage title="profileSettings" onBack={onBack}>
      {groups.map((entries) => (
        <SettingsCard key={entries[0]!.title}>
          {entries.map(({ title, icon, color, page }, index) => (
            <Fragment key={title}>
              {index > 0 && <InsetDivider inset={56} />}
              <SettingsRow
                title={title === "messageActionTranslate" ? texts(title) : title}
                leading={<SettingsBadge icon={icon} color={color} />}
                value={page.name === "about" ? `v${AppVersion.current.name}` : ""}
                chevron={current === undefined}
                isCurrent={page.name === current}
                onTap={() => onOpen(page)}
              />
            </Fragment>
          ))}
        </SettingsCard>
      ))}
      {!isDecoy && <SettingsDangerCard label="settingsLogOut" onTap={() => void logOut()} />}
    </SettingsPage>
  );
}
