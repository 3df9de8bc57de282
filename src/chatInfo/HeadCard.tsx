/*
 * Shows the picture and name of a chat at the top of its info page. The same content is put into
 * one of two frames: for a group or channel a pressable that opens the QR code page, otherwise a
 * plain block. Groups also get lines with their id and username. Everything is selected from the
 * shared view model, so the card follows its changes.
 */
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { ChatName } from "../components/labels/ChatName.tsx";
import { ChatAvatar } from "../components/pictures/ChatAvatar.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { groupText } from "../l10n/groupText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useNavigator } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import styles from "./HeadCard.module.css";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";

/** Which chat it is. For a group or channel it leads to the code that others join with. */
export function HeadCard({ model }: { model: ChatInfoViewModel }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const title = useSelector(model, (chat) => chat.title);
  // May be missing; then the picture is made from the title alone, at the same size.
  const summary = useSelector(model, (chat) => chat.summary);
  const isGroup = useSelector(model, (chat) => chat.isGroupOrChannel);
  const isChannel = useSelector(model, (chat) => chat.isChannel);
  // Built once for both frames below, so the two can't drift apart in what they show.
  const content = (
    <>
      {summary ? <ChatAvatar chat={summary} size={56} /> : <PhotoAvatar title={title} size={56} />}
      <span className={classNames(text.lines, styles.texts)}>
        <span className={text.title}>
          <ChatName chatId={model.chatId} name={title} />
        </span>
        {isGroup && <GroupLines model={model} />}
      </span>
    </>
  );
  // Only the pressable has a tooltip, a code icon and a chevron, since a chat with one person
  // leads nowhere from here.
  return (
    <SettingsCard>
      {isGroup ? (
        <Pressable
          className={styles.head}
          tooltip={l10n(groupText("qrCodeGroupTitle", isChannel))}
          onTap={() => void navigator.push("qrCode", { name: title, chatId: model.chatId })}
        >
          {content}
          <AppIcon icon="qrCode" size={22} />
          <AppIcon className={styles.chevron} icon="chevronRight" size={17} />
        </Pressable>
      ) : (
        <div className={styles.head}>{content}</div>
      )}
    </SettingsCard>
  );
}

/**
 * Kept apart from the card so that the id and username are selected only where a group is shown.
 */
function GroupLines({ model }: { model: ChatInfoViewModel }) {
  const { l10n, t } = useL10n();
  // A chat can be a group without having this id; a general label then stands in its place.
  const groupId = useSelector(model, (chat) => chat.group?.id);
  const isChannel = useSelector(model, (chat) => chat.isChannel);
  const username = useSelector(model, (chat) => chat.username);
  // Without a username, or with an empty one, the lock badge says that the group can't be found by
  // searching.
  return (
    <>
      <span className={classNames(styles.id, text.footnote)}>
        {groupId
          ? t(groupText("chatInfoGroupId", isChannel), { value1: String(groupId) })
          : l10n("chatInfoGroupChat")}
      </span>
      {username ? (
        <span className={classNames(styles.username, text.oneLine, text.footnote)}>@{username}</span>
      ) : (
        <span className={classNames(styles.badge, text.caption)}>
          <AppIcon icon="lockSolid" size={11} />
          {l10n("chatInfoNotSearchable")}
        </span>
      )}
    </>
  );
}
