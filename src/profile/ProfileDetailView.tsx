/*
 * Draws one user's page over the chat wallpaper: a scrolling column with the cover and the cards,
 * and a bar that stays outside the scroller. One profile object feeds the cover, the cards and the
 * bar, while the state of loading is kept apart from it and only tells waiting from failed. As
 * long as there is neither info nor a failure, the part below the identity panel carries
 * data-waiting.
 */
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import type { Pages } from "../navigation/Pages.ts";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";
import { FactsCard } from "./FactsCard.tsx";
import { IdentityPanel } from "./IdentityPanel.tsx";
import { OpenAppButton } from "./OpenAppButton.tsx";
import { PhotosCard } from "./PhotosCard.tsx";
import { ProfileBar } from "./ProfileBar.tsx";
import { ProfileCover } from "./ProfileCover.tsx";
import styles from "./ProfileDetailView.module.css";
import { ToolsCard } from "./ToolsCard.tsx";
import { useNewsOf } from "./useNewsOf.ts";
import { usePrivateChat } from "./usePrivateChat.ts";
import { useLoadedProfile, useProfile } from "./useProfile.ts";

/** A user: it opens with what is known, and follows every change. */
export function ProfileDetailView({ userId, name, showsBack }: Pages["profile"]["input"]) {
  const profile = useProfile(userId, name);
  useNewsOf(userId);
  // A failure counts only while profile.info is missing. Once there is info, neither the waiting
  // mark nor the card with the retry is drawn, even if hasFailed is set.
  const { hasFailed, error, reload } = useLoadedProfile(userId);
  // Shared by the search row and the bar, which differ in the first argument, "chatSearch" or
  // "chat".
  const openChat = usePrivateChat(userId);
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div className={styles.page}>
        <div className={styles.scroller}>
          <ProfileCover profile={profile} showsBack={showsBack} />
          <div className={styles.cards}>
            <IdentityPanel profile={profile} />
            <div
              className={styles.below}
              data-waiting={(!profile.info && !hasFailed) || undefined}
              data-essential-motion
            >
              <OpenAppButton profile={profile} />
              <PhotosCard profile={profile} />
              <ToolsCard profile={profile} onSearch={() => openChat("chatSearch", profile.name)} />
              <FactsCard info={profile.info} />
              {hasFailed && !profile.info && (
                <SettingsCard>
                  <LoadFailure error={error} onRetry={() => void reload()} />
                </SettingsCard>
              )}
            </div>
          </div>
        </div>
        <ProfileBar profile={profile} onOpenChat={(title) => openChat("chat", title)} />
      </div>
    </ChatWallpaperLayer>
  );
}
