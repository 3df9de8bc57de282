import type { Written } from "../scheme/Tl.ts";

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
  isBot?: boolean;
  /** Nobody may add them to groups. */
  isShy?: boolean;
  isPremium?: boolean;
  isOnline?: boolean;
  /** The newest first. */
  photos?: readonly PlainPhoto[];
  birthday?: Written<"Birthday">;
  color?: Written<"PeerColor">;
  profileColor?: Written<"PeerColor">;
  emojiStatus?: Written<"EmojiStatus">;
}
