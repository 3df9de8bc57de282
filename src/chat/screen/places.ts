import type { ComponentType } from "react";
import { PinnedBar } from "../pinned/PinnedBar.tsx";
import { ComposerPlace, JoinPlace, RestrictionPlace } from "./composerPlaces.tsx";

/**
 * What other parts of the conversation put into its screen; each reads `useChatScreen()`. A place that nobody
 * fills isn't shown.
 */
export const places: {
  /** Below the messages: the input bar, or what stands in its stead. */
  readonly composer?: ComponentType;
  /** In place of a chat that can be joined and shows nothing before. */
  readonly joinScreen?: ComponentType;
  /** Over the upper edge of the messages. */
  readonly pinnedBar?: ComponentType;
  /** Over everything. */
  readonly overlay?: ComponentType;
} = { composer: ComposerPlace, joinScreen: JoinPlace, pinnedBar: PinnedBar, overlay: RestrictionPlace };
