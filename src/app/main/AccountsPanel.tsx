import { useState } from "react";
import type { AccountSummary } from "../../auth/AccountStore.ts";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { AvatarClip } from "../../components/pictures/AvatarClip.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { refusalText } from "../../l10n/refusalText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import { fileAddress } from "../../platform/fileAddress.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./AccountsPanel.module.css";

/** The accounts of this device. The user's own profile will join them here. */
export function AccountsPanel({ onOpenPage }: { onOpenPage: (page: PageRef) => void }) {
  const { l10n, t } = useL10n();
  const { accounts, auth, drawer } = useModels();
  const list = useSelector(accounts, (store) => store.accounts);
  const active = useSelector(accounts, (store) => store.activeSlot);
  const own = list.find((account) => account.slot === active);
  const switchTo = (slot: number) => {
    drawer.close();
    accounts.switchTo(slot, auth);
  };
  const add = () => {
    drawer.close();
    accounts.addAccount(auth);
  };
  const logOut = async () => {
    const isSure = await confirmDialog({
      title: "profileLogOutAccount",
      message: t("profileLogOutAccountConfirm", { value1: own?.name ?? "" }),
      confirmText: "profileLogOutAccount",
      destructive: true,
    });
    if (!isSure) return;
    drawer.close();
    accounts.logOutActive(auth).catch((error) => showToast(refusalText(error)));
  };
  return (
    <div className={styles.panel}>
      <h1 className={classNames(text.title, styles.title)}>{l10n("topicChatMyProfile")}</h1>
      <p className={classNames(text.footnote, styles.note)}>{l10n("pageStillToCome")}</p>
      <SettingsCard>
        {list.map((account) => (
          <div key={account.slot}>
            <AccountRow
              account={account}
              isActive={account.slot === active}
              onTap={() => switchTo(account.slot)}
            />
            <InsetDivider inset={68} />
          </div>
        ))}
        <SettingsRow
          title="profileAddAccount"
          leading={<RowIcon icon="plus" />}
          chevron={false}
          onTap={add}
        />
      </SettingsCard>
      <SettingsCard>
        <SettingsRow
          title="accountBackupTitle"
          leading={<RowIcon icon="key" />}
          onTap={() => onOpenPage(pageRef("accountBackup", {}))}
        />
        <InsetDivider inset={68} />
        <SettingsRow
          title="translationSettingsTitle"
          leading={<RowIcon icon="translate" />}
          onTap={() => onOpenPage(pageRef("translationSettings", {}))}
        />
        <InsetDivider inset={68} />
        <SettingsRow
          title="profileLogOutAccount"
          leading={<RowIcon icon="signOut" />}
          chevron={false}
          onTap={() => void logOut()}
        />
      </SettingsCard>
    </div>
  );
}

function RowIcon({ icon }: { icon: AppIconName }) {
  return (
    <span className={styles.icon}>
      <AppIcon icon={icon} size={22} color="var(--brand)" />
    </span>
  );
}

interface AccountRowProps {
  account: AccountSummary;
  isActive: boolean;
  onTap: () => void;
}

function AccountRow({ account, isActive, onTap }: AccountRowProps) {
  const { name, phone, photoPath, unreadChatCount, unreadMessageCount } = account;
  const [lostPhoto, setLostPhoto] = useState<string>();
  const isDecoy = useIsDecoy();
  const countsChats = useTheme((theme) => theme.unreadBadgeShowsChatCount);
  return (
    <Pressable className={styles.account} aria-current={isActive || undefined} onTap={onTap}>
      {photoPath && photoPath !== lostPhoto ? (
        <AvatarClip size={40}>
          <img
            className={styles.photo}
            src={fileAddress(photoPath)}
            alt=""
            draggable={false}
            onError={() => setLostPhoto(photoPath)}
          />
        </AvatarClip>
      ) : (
        <PhotoAvatar title={name} size={40} />
      )}
      <span className={classNames(text.lines, styles.names)}>
        <span dir="auto" className={classNames(text.body, styles.name, text.oneLine)}>
          {name}
        </span>
        <span className={classNames(text.caption, styles.phone)}>{phone}</span>
      </span>
      {isActive ? (
        <AppIcon icon="check" size={20} color="var(--brand)" />
      ) : (
        !isDecoy && <UnreadBadge count={countsChats ? unreadChatCount : unreadMessageCount} />
      )}
    </Pressable>
  );
}
