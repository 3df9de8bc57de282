import { describe, expect, it } from "vitest";
import { type PreferenceValue, SnapshotPreferences } from "../platform/Preferences.ts";
import { UnreadBadgeOverflowMode } from "./appearanceChoices.ts";
import { AppTheme } from "./colors/AppTheme.ts";
import { ThemeController } from "./ThemeController.ts";

const blob = {
  key: "blobmoji",
  label: "Blobmoji",
  license: "OFL",
  url: "https://fonts.example/blob.ttf",
  emojiVersion: "15",
  extension: "ttf",
};

function make(stored: Record<string, PreferenceValue> = {}) {
  const preferences = new SnapshotPreferences(stored);
  const fonts = {
    downloadAndLoad: async () => "ZelkEmoji_blobmoji",
    loadManifest: async () => [blob],
    loadCached: async (key: string) => (key === "blobmoji" ? "ZelkEmoji_blobmoji" : undefined),
  };
  const theme = new ThemeController(preferences, fonts);
  let notified = 0;
  theme.addListener(() => notified++);
  return { theme, preferences, fonts, notified: () => notified };
}

describe("ThemeController", () => {
  it("brings every setting back in the next run", () => {
    const { theme, preferences } = make();
    theme.mode = "dark";
    theme.brandColor = 0xffff9500;
    theme.showMemberTags = true;
    theme.unreadBadgeShowsChatCount = true;
    theme.capUnreadBadgeAt99 = false;
    theme.groupAssistantPlacement = "top";
    theme.monospaceFontChoice = "custom";
    theme.customMonospaceFontFamily = " google:Fira Code ";
    theme.setFontFallbackChain([" Inter", "Inter", "", "Noto Serif"]);

    const next = new ThemeController(preferences);
    expect(next).toMatchObject({
      mode: "dark",
      brandColor: 0xffff9500,
      showMemberTags: true,
      unreadBadgeMode: "chats",
      unreadBadgeOverflowMode: "exact",
      groupAssistantPlacement: "top",
      effectiveMonospaceFontLabel: "Fira Code",
      fontFallbackChain: ["Inter", "Noto Serif"],
    });
    expect(AppTheme.brand).toBe(0xffff9500);
  });

  it("takes defaults for what is unknown, but scales as they were stored", () => {
    const { theme } = make({ appearanceMode: "sepia", unreadBadgeMode: 3, fontScale: 1.9 });
    expect(theme).toMatchObject({ mode: "system", unreadBadgeMode: "messages", fontScale: 1.9 });
  });

  it("keeps new scales within their limits", () => {
    const { theme, preferences } = make();
    theme.fontScale = 2;
    theme.interfaceScale = 0.5;
    expect([preferences.get("fontScale"), preferences.get("interfaceScale")]).toEqual([1.4, 0.66]);
  });

  it("says nothing when wallpaper and transparency stay the same", () => {
    const { theme, preferences, notified } = make();
    theme.chatWallpaperId = "aurora";
    theme.reduceTransparency = false;
    expect(notified()).toBe(0);
    expect(preferences.keys()).toEqual([]);
  });

  it.each([
    [0, 99, "BCA"],
    [2, -5, "CAB"],
    [3, 0, "ABC"],
    [-1, 0, "ABC"],
  ])("moves font %i to %i", (from, to, expected) => {
    const { theme } = make({ fontFallbackChain: ["A", "B", "C"] });
    theme.moveFontInFallbackChain(from, to);
    expect(theme.fontFallbackChain.join("")).toBe(expected);
  });

  it("sums up a long chain", () => {
    const { theme } = make({ fontFallbackChain: ["google:Open Sans", "B", "C", "D"] });
    expect(theme.effectiveFontChainLabel).toBe("Open Sans / B / +2");
  });
});

describe("the emoji font", () => {
  it("is there again after a restart, without its name having been asked for", async () => {
    const { theme, preferences } = make();
    await theme.setEmojiFont(blob);
    const { theme: next } = make(
      Object.fromEntries(preferences.keys().map((key) => [key, preferences.get(key)!])),
    );
    expect(next.emojiFontChoice).toEqual({ key: "blobmoji", label: "Blobmoji", license: "OFL" });
    await next.loadSelectedEmojiFontIfAvailable();
    expect(next.effectiveFontFamilyChain.slice(0, 3)).toEqual([
      "Roboto",
      "ZelkEmoji_blobmoji",
      "Noto Color Emoji",
    ]);
    next.useSystemEmojiFont();
    expect(next.emojiFontChoice.key).toBe("system");
  });

  it("stays as it was when the download fails", async () => {
    const { theme, fonts, preferences } = make();
    fonts.downloadAndLoad = () => Promise.reject(new Error("HTTP 500"));
    await expect(theme.setEmojiFont(blob)).rejects.toThrow("HTTP 500");
    expect(theme.emojiFontChoice.key).toBe("system");
    expect(preferences.keys()).toEqual([]);
  });

  it.each([
    ["noto", "noto-mono"],
    ["notoColor", "noto"],
    [" ", "system"],
    ["my-font", "my-font"],
  ])("knows the former name %j", (stored, key) => {
    expect(make({ emojiFontChoice: stored }).theme.emojiFontChoice.key).toBe(key);
  });
});

it("caps the count of unread badges", () => {
  const { format } = UnreadBadgeOverflowMode;
  expect([format("capped", 99), format("capped", 100), format("exact", 100)]).toEqual(["99", "99+", "100"]);
});
