/*
 * Draws a tab of rows that lead to the feed, the stories and the shared videos and music. Each tap
 * builds a page reference and passes it to `open`, which gives it to the owner's `onOpenPage` if
 * there is one and otherwise puts it on the surrounding navigator's stack.
 */
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { TabHeader } from "../../components/TabHeader.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { joinedFeed } from "../feed/joinedFeed.ts";
import styles from "./MomentsView.module.css";
import { StoryStrip } from "./StoryStrip.tsx";

/** The tab that leads to what channels and people show to many. */
export function MomentsView({ onOpenPage }: { onOpenPage?: (page: PageRef) => void }) {
  const navigator = useNavigator();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  // Whoever passes `onOpenPage` decides where the page stands, so it is told to show no back
  // control. On the navigator's stack it needs one. The stories page isn't given this flag.
  const showsBack = onOpenPage === undefined;
  // The navigator's promise resolves only when the page closes; no result is expected here, so it
  // is dropped.
  const open = (page: PageRef) => (onOpenPage ? onOpenPage(page) : void navigator.open(page));
  const openFeed = () => open(pageRef("channelMoments", { title: "tabFriendMoments", showsBack }));
  // Title and tab index have to fit each other: videos go with 4, music with 5. The tabs
  // themselves are hidden, so a wrong pair would put one title over the other's content.
  const openMedia = (titleKey: "sharedMediaVideos" | "profileDetailMusic", initialTab: number) =>
    open(pageRef("sharedMedia", { chatId: 0, title: "", titleKey, initialTab, hideTabs: true, showsBack }));
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <TabHeader title="tabMoments" />
      <div className={styles.scroller}>
        <SettingsCard>
          <FeedRow onTap={openFeed} />
          <InsetDivider inset={50} />
          <StoryStrip onOpen={(chatId) => open(pageRef("stories", { chatId }))} />
          <InsetDivider inset={50} />
          <SettingsRow
            title="sharedMediaVideos"
            leading={<AppIcon icon="video" size={22} color="var(--brand)" />}
            onTap={() => openMedia("sharedMediaVideos", 4)}
          />
          <InsetDivider inset={50} />
          <SettingsRow
            title="profileDetailMusic"
            leading={<AppIcon icon="musicNote" size={22} color="var(--brand)" />}
            onTap={() => openMedia("profileDetailMusic", 5)}
          />
        </SettingsCard>
      </div>
    </ChatWallpaperLayer>
  );
}

/** Counts the posts that arrived since the feed was last read. */
function FeedRow({ onTap }: { onTap: () => void }) {
  const { t } = useL10n();
  // Selects just the number, so other changes of the feed don't draw the row again.
  const newCount = useSelector(joinedFeed(useAccount()), (feed) => feed.newCount);
  // Without new posts the value stays blank rather than saying 0.
  return (
    <SettingsRow
      title="tabFriendMoments"
      value={newCount > 0 ? t("momentsNewPostsCount", { value1: newCount }) : ""}
      leading={<AppIcon icon="moments" size={22} color="var(--brand)" />}
      onTap={onTap}
    />
  );
}
