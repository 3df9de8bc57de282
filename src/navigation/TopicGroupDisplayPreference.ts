import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";

/** How forums open: by topics, or as one conversation. */
type TopicGroupDisplayMode = "channel" | "chat";

const key = "topicGroup.displayMode";

/** The mode that the user chose last, for all forums. */
export const TopicGroupDisplayPreference = {
  /** By topics, until the user chose otherwise. */
  load(preferences: Preferences): TopicGroupDisplayMode {
    return preferences.getString(key) === "chat" ? "chat" : "channel";
  },

  /** Holds at once. */
  set(preferences: Preferences, mode: TopicGroupDisplayMode): void {
    remember(preferences, key, mode);
  },
};
