/*
 * Draws switches for properties of the theme controller. A name given by a page is at once the key
 * into the table of titles and icons and the property that is read and written. A new switch
 * therefore needs an entry in the table, a property of the same name on the controller and a page
 * that lists it.
 */
import { Fragment } from "react";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";

/**
 * Read by position; the third place, a further line of explanation, may be missing.
 */
type SwitchLook = readonly [title: TextKey, icon: AppIconName, detail?: TextKey];

/**
 * Keeps its keys as literal types, from which SwitchName is made, while each entry is still
 * checked. Two titles occur twice, as with showChatPremiumNameColors and showPremiumNameColors:
 * the section around the row tells them apart.
 */
const switches = {
  circularGroupAvatars: ["appearanceRoundGroupAvatars", "group"],
  hideSidebarPhone: ["appearanceHidePhoneInSidebar", "phoneSlash", "appearanceHidePhoneHint"],
  reduceTransparency: ["appearanceReduceTransparency", "stack"],
  showMemberTags: ["appearanceShowGroupMemberTitles", "tag"],
  groupImageMessages: ["appearanceMergeConsecutiveImages", "photos"],
  showChatPremiumNameColors: ["appearanceShowPremiumNameColor", "palette"],
  showChatPremiumEmojiStatus: ["appearanceShowPremiumStatusEmoji", "smiley"],
  showMessageMetaIndicators: ["appearanceShowEditAndReadMarks", "checkDouble"],
  showChatFolderFilter: ["appearanceShowChatFiltersOnTop", "filters"],
  showChatListSearch: ["appearanceShowChatListSearch", "search"],
  showPremiumNameColors: ["appearanceShowPremiumNameColor", "palette"],
  showPremiumEmojiStatus: ["appearanceShowPremiumStatusEmoji", "smiley"],
  unreadBadgeShowsChatCount: ["appearanceShowUnreadChatCount", "chats"],
  capUnreadBadgeAt99: ["appearanceCapUnreadCountAt99", "hash"],
} as const satisfies Record<string, SwitchLook>;

type SwitchName = keyof typeof switches;

/** Switches of the look, one below the other. */
export function DisplaySwitchRows({ names }: { names: readonly SwitchName[] }) {
  // Dividers stand only between rows, so three names give two.
  return names.map((name, index) => (
    <Fragment key={name}>
      {index > 0 && <InsetDivider inset={glyphInset} />}
      <DisplaySwitchRow name={name} />
    </Fragment>
  ));
}

function DisplaySwitchRow({ name }: { name: SwitchName }) {
  const theme = useThemeController();
  const value = useTheme((model) => model[name]);
  // The annotation lets a detail be taken from entries with just two places too; it is undefined
  // for them.
  const [title, icon, detail]: SwitchLook = switches[name];
  return (
    <SettingsSwitchRow
      title={title}
      detail={detail}
      leading={<RowGlyph icon={icon} />}
      value={value}
      onChange={(next) => {
        theme[name] = next;
      }}
    />
  );
}
