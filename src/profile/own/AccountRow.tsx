/*
 * Draws one account of the device with its photo, name, phone and unread count, plus a mark for
 * its state. Everything about the account comes from the summary passed in; the only state of its
 * own is which photo failed to load. Theme settings decide what the badge counts and whether the
 * phone appears.
 */
import { useState } from "react";
import type { AccountSummary } from "../../auth/AccountStore.ts";
import { classNames } from "../../base/classNames.ts";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { AvatarClip } from "../../components/pictures/AvatarClip.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { fileAddress } from "../../platform/fileAddress.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./AccountRow.module.css";

interface AccountRowProps {
  account: AccountSummary;
  isActive: boolean;
  /**
   * Takes precedence over isActive for the mark at the end: an active account that is leaving has
   * the ring instead of the check.
   */
  isLeaving: boolean;
}

/** What a tap on it does is up to whoever holds it. */
export function AccountRow({ account, isActive, isLeaving }: AccountRowProps) {
  const { name, phone, photoPath, unreadChatCount, unreadMessageCount } = account;
  // Holds the path that failed rather than a flag. If "a.jpg" fails, the drawn avatar replaces it,
  // but a later "b.jpg" differs from the lost path and is tried again.
  const [lostPhoto, setLostPhoto] = useState<string>();
  // Picks between two counts in the summary: 2 chats with 30 unread messages give 2 or 30.
  const countsChats = useTheme((theme) => theme.unreadBadgeShowsChatCount);
  const hidesPhone = useTheme((theme) => theme.hideSidebarPhone);
  return (
    <Pressable className={styles.account} aria-pressed={isActive}>
      {photoPath && photoPath !== lostPhoto ? (
        <AvatarClip size={36}>
          <img
            className={styles.photo}
            src={fileAddress(photoPath)}
            alt=""
            draggable={false}
            onError={() => setLostPhoto(photoPath)}
          />
        </AvatarClip>
      ) : (
        <PhotoAvatar title={name} size={36} />
      )}
      <span className={classNames(text.lines, styles.names)}>
        <span dir="auto" className={classNames(text.body, styles.name, text.oneLine)}>
          {name}
        </span>
        {phone !== "" && !hidesPhone && (
          <span className={classNames(text.caption, styles.phone)}>{phone}</span>
        )}
      </span>
      <UnreadBadge count={countsChats ? unreadChatCount : unreadMessageCount} />
      {isLeaving && <ProgressRing />}
      {isActive && !isLeaving && <AppIcon icon="check" size={20} color="var(--brand)" />}
    </Pressable>
  );
}
