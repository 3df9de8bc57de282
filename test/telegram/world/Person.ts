import type { Written } from "../scheme/Tl.ts";
import type { BotRole } from "./BotRole.ts";

export type PlainPhoto = Extract<Written<"Photo">, { readonly _: "photo" }>;

/** A user as the account sees them. */
export interface Person {
  readonly id: number;
  firstName: string;
  lastName?: string;
  username?: string;
  phone?: string;
  about?: string;
  isContact?: boolean;
  /** Nobody may add them to groups. */
  isShy?: boolean;
  bot?: BotRole;
  newestStory?: number;
  isPremium?: boolean;
  isOnline?: boolean;
  /** Seconds since 1970. */
  lastSeen?: number;
  /** They don't tell the user when they were there. */
  hidesStatus?: boolean;
  /** The user may not call them. */
  hidesFromCalls?: boolean;
  /** The newest first. */
  photos?: readonly PlainPhoto[];
  birthday?: Written<"Birthday">;
  color?: Written<"PeerColor">;
  profileColor?: Written<"PeerColor">;
  emojiStatus?: Written<"EmojiStatus">;
}

export const fullName = ({ firstName, lastName }: Person): string =>
  [firstName, lastName].filter(Boolean).join(" ");
