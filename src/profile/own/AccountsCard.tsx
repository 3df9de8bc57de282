/*
 * Lists the accounts of the device and lets the user switch, add, log out or remove. The list and
 * the active slot come from the account store, while the card itself remembers which row is swiped
 * open and which accounts are leaving. Both ways of parting ask for confirmation first and then
 * run through the same helper, which marks the row until the work ends. Swiping and the popup menu
 * share one set of actions.
 */
import { useState } from "react";
import type { AccountSummary } from "../../auth/AccountStore.ts";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { confirmLogOut } from "../../components/overlay/confirmLogOut.ts";
import { showPopupMenu } from "../../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { PressPoint } from "../../components/pressable/usePressGestures.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import type { SwipeActionItem } from "../../components/swipe/SwipeActionItem.ts";
import { SwipeRow } from "../../components/swipe/SwipeRow.tsx";
import { named } from "../../l10n/named.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import { AccountRow } from "./AccountRow.tsx";
import styles from "./AccountsCard.module.css";

/** The accounts of this device: to change over to, to add to, and to part from. */
export function AccountsCard() {
  const { l10n, t } = useL10n();
  const { accounts, auth, backups } = useModels();
  const list = useSelector(accounts, (store) => store.accounts);
  const activeSlot = useSelector(accounts, (store) => store.activeSlot);
  // A single slot for the whole card, so opening one row closes the one that was open.
  const [openSlot, setOpenSlot] = useState<number>();
  /** Telegram is being told. */
  const [leaving, setLeaving] = useState<readonly number[]>([]);

  // Expects work that has already been started, and only tracks it. The row is inert meanwhile, so
  // it can't be tapped or swiped again.
  const leave = async ({ slot }: AccountSummary, work: Promise<void>) => {
    // Updates from the latest list, since several accounts may be leaving at once: with 1 and 3
    // under way, the end of 1 leaves [3].
    setLeaving((slots) => [...slots, slot]);
    // A failure becomes a notice here instead of an exception, so the next line still frees the
    // row.
    await work.catch(showFailure);
    setLeaving((slots) => slots.filter((other) => other !== slot));
  };
  // The request is made only after the user agrees, as the call stands behind the confirmation.
  const logOut = async (account: AccountSummary) => {
    if (await confirmLogOut(labelOf(account)))
      await leave(account, accounts.logOutAccount(account.slot, auth));
  };
  const remove = async (account: AccountSummary) => {
    // If the backups can't be listed, the account counts as having none, and the user gets the
    // message for that case rather than no question at all.
    const saved = await backups.listBackups().catch(() => []);
    // Backups carry the account id as a string, so the numeric user id is converted; a strict
    // comparison of the two types would never match.
    const hasBackup = saved.some(({ accountId }) => accountId === String(account.userId));
    const message = hasBackup ? "profileRemoveAccountConfirm" : "profileRemoveAccountWithoutBackup";
    const isSure = await confirmDialog({
      title: "profileRemoveAccount",
      message: `${t(message, { value1: labelOf(account) })}\n${l10n("profileSecretChatsLost")}`,
      confirmText: "chatInfoRemove",
      destructive: true,
    });
    if (isSure) await leave(account, accounts.removeAccount(account.slot, auth));
  };
  // Built anew for each account, because the handlers hold on to the account they act upon.
  const actionsFor = (account: AccountSummary): readonly SwipeActionItem[] => [
    { labelKey: "chatInfoRemove", icon: "minusCircle", color: "#f5a623", onTap: () => void remove(account) },
    { labelKey: "settingsLogOut", icon: "signOut", color: "#fa5151", onTap: () => void logOut(account) },
  ];
  const openMenu = async (account: AccountSummary, at: PressPoint) => {
    const items = actionsFor(account).map((action) => ({
      value: action,
      label: action.labelKey,
      icon: action.icon,
      isDestructive: true,
    }));
    // The menu resolves with the chosen action itself, so its own handler can be run; closing the
    // menu without a choice runs nothing.
    (await showPopupMenu(at, items, account.name))?.onTap();
  };

  return (
    <SettingsCard>
      {list.map((account) => {
        // The slot identifies a row throughout: as React key, for the open and leaving states, and
        // for the switch.
        const { slot } = account;
        const isLeaving = leaving.includes(slot);
        return (
          <div key={slot} inert={isLeaving}>
            <SwipeRow
              actions={actionsFor(account)}
              isOpen={openSlot === slot}
              onOpenChange={(isOpen) => setOpenSlot(isOpen ? slot : undefined)}
              onTap={() => accounts.switchTo(slot, auth)}
              onMenu={(at) => void openMenu(account, at)}
            >
              <AccountRow account={account} isActive={slot === activeSlot} isLeaving={isLeaving} />
            </SwipeRow>
            <InsetDivider inset={64} />
          </div>
        );
      })}
      <Pressable className={classNames(styles.add, text.body)} onTap={() => accounts.addAccount(auth)}>
        <span className={styles.plus}>
          <AppIcon icon="plus" size={20} />
        </span>
        {l10n("profileAddAccount")}
      </Pressable>
    </SettingsCard>
  );
}

/**
 * Gives the name alone when there is no phone. Otherwise the phone follows in brackets, with each
 * plain space turned into a non-breaking one, so "12 34 56" can't be split.
 */
function labelOf({ name, phone }: AccountSummary): string {
  // The number stays on one line.
  return phone ? `${named(name)} (${phone.replaceAll(" ", "\u00a0")})` : name;
}
