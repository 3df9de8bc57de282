/*
 * Heads the profile drawer with the signed-in user's picture, name and status, and with buttons to
 * their profile, QR code and editor. Nearly everything depends on the user's own record: until it
 * is there, the banner shows a placeholder name and only the close button. The status button
 * decides for itself whether it has anything to show.
 */
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { useMe } from "../../people/usePeople.ts";
import { TDParse } from "../../records/TDParse.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import { showEmojiStatusPicker } from "../../stickers/status/showEmojiStatusPicker.tsx";
import { useOwnStatus } from "../../stickers/status/useOwnStatus.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./OwnBanner.module.css";

/** Who is signed in, and the pages about them. */
export function OwnBanner() {
  const { l10n } = useL10n();
  const { drawer } = useModels();
  const isDecoy = useIsDecoy();
  // May be undefined, hence the fallbacks below and the checks around the buttons, which need its
  // id or name.
  const me = useMe();
  const hidesPhone = useTheme((theme) => theme.hideSidebarPhone);
  // An empty string stands for no phone, whether it is hidden by the theme or not, so the subtitle
  // needs a single check.
  const phone = hidesPhone ? "" : TDParse.formatPhone(me?.phone);
  const subtitle = me?.username ? `@${me.username}` : phone;
  // A decoy gets the plain label for oneself, since the loading text would promise a name. The
  // avatar's title uses that same label in both cases.
  const name = me?.name ?? l10n(isDecoy ? "chatMeLabel" : "contactsLoading");
  return (
    <div className={styles.banner}>
      <div className={styles.buttons}>
        {me && (
          <>
            <IconButton
              icon="personCircle"
              label={l10n("topicChatMyProfile")}
              onTap={() => void appNavigator.push("profile", { userId: me.id, name: me.name })}
            />
            <IconButton
              icon="qrCode"
              label={l10n("qrCodeMineTitle")}
              onTap={() => void appNavigator.push("qrCode", { name: me.name })}
            />
          </>
        )}
        <IconButton icon="close" label={l10n("commonClose")} onTap={() => drawer.close()} />
      </div>
      <div className={styles.identity}>
        <PhotoAvatar title={me?.name ?? l10n("chatMeLabel")} photo={me?.photo} size={60} />
        <div className={text.lines}>
          <div className={styles.nameLine}>
            <h1 dir="auto" className={classNames(styles.name, text.title, text.oneLine)}>
              {name}
            </h1>
            {me && <StatusButton isPremium={me.isPremium} />}
            {me?.isPremium && (
              <span className={classNames(styles.vip, text.tiny)}>
                <AppIcon icon="crownSolid" size={11} />
                {l10n("vipBadgeLabel")}
              </span>
            )}
          </div>
          {subtitle !== "" && (
            <span className={classNames(styles.subtitle, text.footnote, text.oneLine)}>{subtitle}</span>
          )}
        </div>
        {me && (
          <IconButton
            icon="compose"
            label={l10n("editProfileTitle")}
            onTap={() => void appNavigator.push("editProfile", {})}
          />
        )}
      </div>
    </div>
  );
}

/** Nothing for those who have no status and may not choose one. */
function StatusButton({ isPremium }: { isPremium: boolean }) {
  // The three hooks stand before the early return, because React needs the same hooks in the same
  // order on every render.
  const { l10n } = useL10n();
  const account = useAccount();
  // A bigint in which 0n means no status, so it has to be compared with 0n; the number 0 is never
  // strictly equal to it.
  const status = useOwnStatus();
  // Someone without premium who still has a status gets past this and sees it. With premium and no
  // status, a plus takes its place.
  if (status === 0n && !isPremium) return null;
  return (
    <Pressable
      className={styles.status}
      label={l10n("emojiStatusSetTitle")}
      onTap={() => void showEmojiStatusPicker(account, status)}
    >
      {status === 0n ? (
        <AppIcon icon="plusCircle" size={20} />
      ) : (
        <CustomEmojiInText id={status} className={styles.emoji} />
      )}
    </Pressable>
  );
}
