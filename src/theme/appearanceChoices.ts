/** The members of a setting in their order, each with the string key of its label. Stored by name. */
function choices<Name extends string>(labelKeys: Readonly<Record<Name, string>>) {
  const values = Object.keys(labelKeys) as Name[];
  return {
    values,
    labelKeys,
    /** The member of that name, if there is one. */
    byName: (name: string | undefined): Name | undefined => values.find((value) => value === name),
  };
}

export type AppearanceMode = "system" | "light" | "dark";
export const AppearanceMode = choices<AppearanceMode>({
  system: "appLocaleFollowSystem",
  light: "themeModeLight",
  dark: "themeModeDark",
});

export type UnreadBadgeMode = "messages" | "chats";
export const UnreadBadgeMode = choices<UnreadBadgeMode>({
  messages: "themeUnreadMessageCount",
  chats: "themeUnreadChatCount",
});

export type UnreadBadgeOverflowMode = "capped" | "exact";
export const UnreadBadgeOverflowMode = {
  ...choices<UnreadBadgeOverflowMode>({
    capped: "themeUnreadCountCapAt99",
    exact: "themeUnreadCountShowActual",
  }),
  /** What an unread badge shows. */
  format: (mode: UnreadBadgeOverflowMode, count: number): string =>
    mode === "capped" && count >= 100 ? "99+" : String(count),
};

export type GroupAssistantPlacement = "top" | "chronological" | "secondScreen";
export const GroupAssistantPlacement = choices<GroupAssistantPlacement>({
  top: "themeGroupAssistantTopCollapsed",
  chronological: "themeGroupAssistantSortByTime",
  secondScreen: "themeGroupAssistantSecondPageFirst",
});
