/*
 * Puts together the page on which the user sets how chats and the chat list look. The choices live
 * in the theme controller: they are read through useTheme and written by assigning to a property
 * of the controller, with no step for saving. Switches are only named here, and DisplaySwitchRows
 * finds their titles and icons. A sample chat stands above the wallpapers and switches of the chat
 * view.
 */
import { classNames } from "../../base/classNames.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { GroupAssistantPlacement } from "../../theme/appearanceChoices.ts";
import text from "../../theme/text.module.css";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import { ChatWallpapers } from "../../theme/wallpaper/ChatWallpapers.ts";
import styles from "./DisplaySettingsView.module.css";
import { DisplaySwitchRows } from "./DisplaySwitchRows.tsx";
import { WallpaperPreviewTile } from "./WallpaperPreviewTile.tsx";

/**
 * The type check demands a glyph for each placement and refuses names that aren't icons. A new
 * placement therefore needs an entry here, while its row and label follow from values and
 * labelKeys.
 */
const placementGlyphs = {
  top: "arrowUp",
  chronological: "clock",
  secondScreen: "stack",
} as const satisfies Record<GroupAssistantPlacement, AppIconName>;

/** What chats and their list show. */
export function DisplaySettingsView() {
  // Fetched for the assignment in onChoose; the value to show is read by a selector of its own.
  const theme = useThemeController();
  const placement = useTheme((model) => model.groupAssistantPlacement);
  return (
    <SettingsPage title="appearanceDisplay">
      <SettingsSection>
        <DisplaySwitchRows names={["circularGroupAvatars", "hideSidebarPhone"]} />
      </SettingsSection>
      <SettingsSection title="appearanceChatView">
        <PageContent page={pageRef("chatSample", {})} />
        <Wallpapers />
        <InsetDivider inset={glyphInset} />
        <DisplaySwitchRows
          names={[
            "reduceTransparency",
            "showMemberTags",
            "groupImageMessages",
            "showChatPremiumNameColors",
            "showChatPremiumEmojiStatus",
            "showMessageMetaIndicators",
          ]}
        />
      </SettingsSection>
      <SettingsSection title="appearanceChatList">
        <DisplaySwitchRows
          names={[
            "showChatFolderFilter",
            "showChatListSearch",
            "showPremiumNameColors",
            "showPremiumEmojiStatus",
          ]}
        />
      </SettingsSection>
      <SettingsSection title="appearanceGroupAssistantPosition">
        <SettingsChoices
          label="appearanceGroupAssistantPosition"
          options={GroupAssistantPlacement.values.map((id) => ({
            id,
            label: GroupAssistantPlacement.labelKeys[id],
            leading: <RowGlyph icon={placementGlyphs[id]} />,
          }))}
          chosen={placement}
          onChoose={(chosen) => {
            // The assignment is all there is to choosing: nothing is awaited here and no failure
            // handled, unlike for settings that are sent to TDLib.
            theme.groupAssistantPlacement = chosen;
          }}
          inset={glyphInset}
        />
      </SettingsSection>
      <SettingsSection title="appearanceUnreadBadge">
        <DisplaySwitchRows names={["unreadBadgeShowsChatCount", "capUnreadBadgeAt99"]} />
      </SettingsSection>
    </SettingsPage>
  );
}

/**
 * A radio group with one tile for each known wallpaper. A tile is marked when its id equals the
 * one in the theme, so an id that isn't in the list leaves all of them unmarked. The heading's
 * text is given to the group once more, as its name for screen readers.
 */
function Wallpapers() {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const chosen = useTheme((model) => model.chatWallpaperId);
  return (
    <div className={styles.wallpapers}>
      <h3 className={classNames(styles.title, text.callout)}>{l10n("appearanceChatWallpaper")}</h3>
      <Choices role="radiogroup" aria-label={l10n("appearanceChatWallpaper")} className={styles.tiles}>
        {ChatWallpapers.all.map((wallpaper) => (
          <WallpaperPreviewTile
            key={wallpaper.id}
            wallpaper={wallpaper}
            selected={wallpaper.id === chosen}
            onTap={() => {
              // Only the id goes into the theme; the mark moves when that id comes back through
              // the selector above.
              theme.chatWallpaperId = wallpaper.id;
            }}
          />
        ))}
      </Choices>
    </div>
  );
}
