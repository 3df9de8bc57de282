/*
 * Reads the stored look into one plain object. Each setting is looked up under its own key and
 * gets a default when nothing is stored; the choices also get it when the stored name is unknown.
 * Nothing is written back, so a default stays open to change until a value is stored.
 */
import type { Preferences } from "../platform/Preferences.ts";
import {
  AppearanceMode,
  GroupAssistantPlacement,
  UnreadBadgeMode,
  UnreadBadgeOverflowMode,
} from "./appearanceChoices.ts";
import type { Argb } from "./colors/argb.ts";
import { type EmojiFontChoice, normalizeEmojiFontKey, systemEmojiFont } from "./fonts/EmojiFontChoice.ts";
import { uniqueFamilies } from "./fonts/fontChains.ts";
import { AppMonospaceFontChoice } from "./fonts/fontFamilies.ts";

/** What the program has as long as nobody chooses another one. */
export const ownBrandColor: Argb = 0xff007aff;

/** The settings of the look that aren't plain switches. */
export interface AppearanceValues {
  mode: AppearanceMode;
  /**
   * Unsigned: readAppearance turns a stored negative number into its 32-bit counterpart.
   */
  brandColor: Argb;
  monospaceFontChoice: AppMonospaceFontChoice;
  /**
   * Empty when none is stored or the stored one is blank.
   */
  customMonospaceFontFamily: string;
  emojiFontChoice: EmojiFontChoice;
  fontFallbackChain: readonly string[];
  /**
   * Taken as stored; no limits are applied on reading.
   */
  fontScale: number;
  interfaceScale: number;
  groupAssistantPlacement: GroupAssistantPlacement;
  unreadBadgeMode: UnreadBadgeMode;
  unreadBadgeOverflowMode: UnreadBadgeOverflowMode;
  /**
   * Not compared with the known wallpapers on reading, so it may name one that ChatWallpapers
   * doesn't have.
   */
  chatWallpaperId: string;
  reduceTransparency: boolean;
}

/**
 * The defaults hang on ?? and not on ||, so a stored false or 0 is kept. The shift by zero makes
 * the colour unsigned: -16745729 becomes 4278221567, which is 0xff007aff.
 */
export function readAppearance(preferences: Preferences): AppearanceValues {
  const text = (key: string) => preferences.getString(key);
  return {
    mode: AppearanceMode.byName(text("appearanceMode")) ?? "system",
    brandColor: (preferences.getInt("brandColor") ?? ownBrandColor) >>> 0,
    monospaceFontChoice: AppMonospaceFontChoice.byName(text("monospaceFontChoice")) ?? "menlo",
    customMonospaceFontFamily: text("customMonospaceFontFamily")?.trim() ?? "",
    emojiFontChoice: readEmojiFontChoice(preferences),
    fontFallbackChain: uniqueFamilies(preferences.getStringList("fontFallbackChain") ?? []),
    fontScale: preferences.getDouble("fontScale") ?? 1,
    interfaceScale: preferences.getDouble("interfaceScale") ?? 1,
    groupAssistantPlacement:
      GroupAssistantPlacement.byName(text("groupAssistantPlacement")) ?? "secondScreen",
    unreadBadgeMode: UnreadBadgeMode.byName(text("unreadBadgeMode")) ?? "messages",
    unreadBadgeOverflowMode: UnreadBadgeOverflowMode.byName(text("unreadBadgeOverflowMode")) ?? "capped",
    chatWallpaperId: text("chatWallpaperId") ?? "aurora",
    reduceTransparency: preferences.getBool("reduceTransparency") ?? false,
  };
}

function readEmojiFontChoice(preferences: Preferences): EmojiFontChoice {
  const key = normalizeEmojiFontKey(preferences.getString("emojiFontChoice"));
  // The system font comes back as the shared object, whatever label or license is stored beside
  // its key.
  if (key === systemEmojiFont.key) return systemEmojiFont;
  return {
    key,
    label: preferences.getString("emojiFontLabel") ?? key,
    license: preferences.getString("emojiFontLicense"),
  };
}
