import { Fragment } from "react";
import { useSelector } from "../base/useSelector.ts";
import { AppIcon, type AppIconName } from "../components/icons/AppIcon.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { groupText } from "../l10n/groupText.ts";
import { useTelegramText } from "../l10n/useTelegramText.ts";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";
import { useChatPages } from "./useChatPages.tsx";

interface Entry {
  readonly label: AnyKey;
  readonly icon: AppIconName;
  readonly open: () => void;
  readonly isShown?: boolean;
}

/** What belongs to a chat and has a page of its own. Groups have most of it in `GroupAppsCard`. */
export function PagesCard({ model }: { model: ChatInfoViewModel }) {
  const telegramText = useTelegramText();
  const pages = useChatPages(model);
  const isGroup = useSelector(model, (chat) => chat.isGroupOrChannel);
  const isSecret = useSelector(model, (chat) => chat.isSecret);
  const canManage = useSelector(model, (chat) => chat.ownRights.canManageChat);
  const canSchedule = useSelector(model, (chat) =>
    chat.isChannel ? chat.ownRights.canPost : !chat.isSecret,
  );
  const entries: readonly Entry[] = [
    { label: "chatInfoSearchHistory", icon: "search", open: pages.openSearch },
    {
      label: "summarySheetTitle",
      icon: "sparkle",
      open: pages.openSummary,
      // Its texts stay on the two devices.
      isShown: !isSecret,
    },
    {
      label: "chatInfoPinnedHighlights",
      icon: "pin",
      open: pages.openPinned,
      // Nothing can be pinned in a secret one.
      isShown: !isGroup && !isSecret,
    },
    {
      label: "composerScheduledMessages",
      icon: "scheduled",
      open: pages.openScheduled,
      isShown: canSchedule,
    },
    { label: "chatInfoChatFolders", icon: "folder", open: pages.openFolders },
    {
      label: "chatInfoAlbum",
      icon: "photos",
      open: () => pages.openAlbum("chatInfoAlbum"),
      isShown: !isGroup,
    },
    {
      label: "sharedMediaVideos",
      icon: "video",
      open: () => pages.openVideos("sharedMediaVideos"),
      isShown: !isGroup,
    },
    {
      label: "topicPostContentFile",
      icon: "file",
      open: () => pages.openFiles("topicPostContentFile"),
      isShown: !isGroup,
    },
    {
      label: groupText("chatInfoManageGroup", model.isChannel),
      icon: "gear",
      open: pages.openManagement,
      isShown: isGroup && canManage,
    },
  ];
  return (
    <SettingsCard>
      {entries
        .filter(({ isShown = true }) => isShown)
        .map(({ label, icon, open }, index) => (
          <Fragment key={label}>
            {index > 0 && <InsetDivider inset={50} />}
            <SettingsRow
              title={telegramText(label)}
              leading={<AppIcon icon={icon} size={22} color="var(--brand)" />}
              onTap={open}
            />
          </Fragment>
        ))}
    </SettingsCard>
  );
}
