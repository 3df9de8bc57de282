import { Fragment, useEffect } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { named } from "../../l10n/named.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import text from "../../theme/text.module.css";
import { ChatFolderMembership } from "./ChatFolderMembership.ts";
import styles from "./ChatFolderMembershipView.module.css";
import { showNewFolder } from "./showNewFolder.tsx";

/** All folders of the account, each with a switch that puts the chat into it. */
export function ChatFolderMembershipView({ chatId }: Pages["chatFolders"]["input"]) {
  const { l10n } = useL10n();
  const account = useAccount();
  const model = ChatFolderMembership.of(account, chatId);
  useEffect(() => void model.load(), [model]);
  const isLoading = useSelector(model, (membership) => membership.isLoading);
  const create = () => void showNewFolder(model);
  return (
    <SettingsPage
      title="chatInfoChatFolders"
      trailing={
        <IconButton icon="plus" label={l10n("chatInfoNewFolder")} onTap={create} disabled={isLoading} />
      }
    >
      {isLoading ? <ProgressRing size={28} /> : <FolderList model={model} onCreate={create} />}
    </SettingsPage>
  );
}

function FolderList({ model, onCreate }: { model: ChatFolderMembership; onCreate: () => void }) {
  const { l10n } = useL10n();
  const folders = useSelector(model, (membership) => membership.folders);
  const hasFailed = useSelector(model, (membership) => membership.hasFailed);
  if (hasFailed) return <LoadFailure onRetry={() => void model.load()} />;
  if (folders.length === 0) {
    return (
      <div className={styles.empty}>
        <EmptyState icon="folder" title="chatInfoNoFolders" compact />
        <Button kind="primary" onTap={onCreate}>
          {l10n("chatInfoNewFolder")}
        </Button>
      </div>
    );
  }
  const move = async (id: number, title: string, hasChat: boolean) => {
    const isWanted = hasChat || !model.isOnlyChatOf(id) || (await askToDelete(title));
    if (isWanted) await model.setMember(id, hasChat).catch(showFailure);
  };
  return (
    <>
      <SettingsCard>
        {folders.map(({ id, title, hasChat, canEdit }, index) => (
          <Fragment key={id}>
            {index > 0 && <InsetDivider inset={50} />}
            <SettingsSwitchRow
              title={title}
              leading={<AppIcon icon="folder" size={22} color="var(--brand)" />}
              value={hasChat}
              onChange={(value) => void move(id, title, value)}
              disabled={!canEdit}
            />
          </Fragment>
        ))}
      </SettingsCard>
      <p className={`${text.footnote} ${styles.note}`}>{l10n("chatInfoDisableExplicitFolderWarning")}</p>
    </>
  );
}

const askToDelete = (folder: string) =>
  confirmDialog({
    title: "chatInfoDeleteFolderTitle",
    message: AppStrings.t("chatInfoDeleteFolderQuestion", { value1: named(folder) }),
    confirmText: "chatDelete",
    destructive: true,
  });
