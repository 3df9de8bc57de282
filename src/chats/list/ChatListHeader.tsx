import { memo, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { listed } from "../../l10n/listed.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { pageRef } from "../../navigation/Pages.ts";
import { useMe } from "../../people/usePeople.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import { showEmojiStatusPicker } from "../../stickers/status/showEmojiStatusPicker.tsx";
import { useOwnStatus } from "../../stickers/status/useOwnStatus.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./ChatListHeader.module.css";
import type { ChatListViewState } from "./ChatListViewState.ts";
import { showFilterMenu, showPlusMenu } from "./menus.ts";

export const ChatListHeader = memo(function ChatListHeader({ screen }: { screen: ChatListViewState }) {
  const { drawer } = useModels();
  const { l10n } = useL10n();
  const me = useMe();
  const account = useAccount();
  const name = me?.name || l10n("chatMeLabel");
  const hasFolders = useTheme((theme) => theme.showChatFolderFilter);
  const showsChatCounts = useTheme((theme) => theme.unreadBadgeShowsChatCount);
  const folder = useSelector(screen.model, (model) =>
    model.isAllFilter ? undefined : model.selectedFilter.title,
  );
  const filterButton = useRef<HTMLButtonElement>(null);
  const plusButton = useRef<HTMLButtonElement>(null);
  const emojiId = useOwnStatus();
  return (
    <FrostedBar className={page.top}>
      <header className={styles.header}>
        <Pressable className={styles.avatar} label={name} onTap={() => drawer.open()}>
          <PhotoAvatar title={name} photo={me?.photo} size={40} />
        </Pressable>
        <div className={styles.identity}>
          <div className={classNames(styles.nameLine, text.title)}>
            <h1 dir="auto" className={classNames(styles.name, text.oneLine, text.title)}>
              {name}
            </h1>
            {emojiId !== 0n && (
              <Pressable
                label={l10n("emojiStatusSetTitle")}
                className={styles.status}
                onTap={() => void showEmojiStatusPicker(account, emojiId)}
              >
                <CustomEmojiInText id={emojiId} className={styles.emoji} />
              </Pressable>
            )}
            {emojiId !== 0n && me?.isPremium && (
              <AppIcon icon="premiumSolid" size={14} color="var(--color-secondary-label)" />
            )}
          </div>
          <div className={classNames(styles.online, text.caption)}>{l10n("chatOnline")}</div>
        </div>
        {hasFolders && folder !== undefined && (
          <span dir="auto" className={classNames(styles.folder, text.oneLine, text.footnote)}>
            {l10n(folder)}
          </span>
        )}
        <ProxyButton onTap={() => screen.openPage(pageRef("proxySettings", {}))} />
        {hasFolders && (
          <IconButton
            ref={filterButton}
            icon="folder"
            label={l10n("chatInfoChatFolders")}
            aria-haspopup="menu"
            onTap={() => void showFilterMenu(filterButton.current!, screen.model, showsChatCounts)}
          />
        )}
        <IconButton
          ref={plusButton}
          icon="plus"
          label={l10n("chatListAddFriendOrGroup")}
          aria-haspopup="menu"
          onTap={() => void showPlusMenu(plusButton.current!, screen)}
        />
      </header>
    </FrostedBar>
  );
});

function ProxyButton({ onTap }: { onTap: () => void }) {
  const { l10n } = useL10n();
  const { proxies } = useModels();
  const isOn = useSelector(proxies, ({ chosen }) => chosen !== null);
  return (
    <span className={styles.proxy} data-usable={isOn || undefined}>
      <IconButton icon="proxy" label={listed(l10n("proxyTitle"), isOn && l10n("proxyOn"))} onTap={onTap} />
    </span>
  );
}
