import { AppStrings } from "../l10n/AppStrings.ts";
import { type HttpOptions, platform } from "../platform/Platform.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type {
  AppearanceMode,
  GroupAssistantPlacement,
  UnreadBadgeMode,
  UnreadBadgeOverflowMode,
} from "./appearanceChoices.ts";
import { type AppearanceValues, readAppearance } from "./appearanceValues.ts";
import { AppTheme } from "./colors/AppTheme.ts";
import type { Argb } from "./colors/argb.ts";
import { DisplaySwitches } from "./DisplaySwitches.ts";
import { EmojiFontCatalog } from "./fonts/EmojiFontCatalog.ts";
import { EmojiFontChoice, systemEmojiFont } from "./fonts/EmojiFontChoice.ts";
import type { EmojiFontManifestEntry } from "./fonts/emojiFontManifest.ts";
import { codeFontChain, interfaceFontChain, uniqueFamilies } from "./fonts/fontChains.ts";
import { AppMonospaceFontChoice, displayStoredFontFamily } from "./fonts/fontFamilies.ts";
import { WebFontLoader } from "./fonts/WebFontLoader.ts";
import { clampFontScale, clampInterfaceScale } from "./scales.ts";

/** Every setting of the look and of what lists show. Changes take effect at once and are stored by themselves. */
export class ThemeController extends DisplaySwitches {
  private readonly values: AppearanceValues;
  private webFontLoader: WebFontLoader | undefined;
  /** What the user chose last, which may still be on its way. */
  private emojiFontWish = "";

  constructor(
    preferences: Preferences,
    private emojiFontCatalog?: Pick<EmojiFontCatalog, "downloadAndLoad" | "loadCached" | "loadManifest">,
  ) {
    super(preferences);
    this.values = readAppearance(preferences);
    AppTheme.applyBrand(this.values.brandColor);
  }

  /** The fonts of the web catalogue. */
  get webFonts(): WebFontLoader {
    this.webFontLoader ??= new WebFontLoader(platform());
    return this.webFontLoader;
  }

  private get emojiFonts() {
    this.emojiFontCatalog ??= new EmojiFontCatalog(platform());
    return this.emojiFontCatalog;
  }

  get mode(): AppearanceMode {
    return this.values.mode;
  }

  set mode(value: AppearanceMode) {
    this.values.mode = value;
    this.save("appearanceMode", value);
  }

  get brandColor(): Argb {
    return this.values.brandColor;
  }

  set brandColor(value: Argb) {
    this.values.brandColor = value >>> 0;
    AppTheme.applyBrand(this.values.brandColor);
    this.save("brandColor", this.values.brandColor);
  }

  get fontScale(): number {
    return this.values.fontScale;
  }

  set fontScale(value: number) {
    this.values.fontScale = clampFontScale(value);
    this.save("fontScale", this.values.fontScale);
  }

  get interfaceScale(): number {
    return this.values.interfaceScale;
  }

  set interfaceScale(value: number) {
    this.values.interfaceScale = clampInterfaceScale(value);
    this.save("interfaceScale", this.values.interfaceScale);
  }

  get groupAssistantPlacement(): GroupAssistantPlacement {
    return this.values.groupAssistantPlacement;
  }

  set groupAssistantPlacement(value: GroupAssistantPlacement) {
    this.values.groupAssistantPlacement = value;
    this.save("groupAssistantPlacement", value);
  }

  get unreadBadgeMode(): UnreadBadgeMode {
    return this.values.unreadBadgeMode;
  }

  set unreadBadgeMode(value: UnreadBadgeMode) {
    this.values.unreadBadgeMode = value;
    this.save("unreadBadgeMode", value);
  }

  get unreadBadgeShowsChatCount(): boolean {
    return this.values.unreadBadgeMode === "chats";
  }

  set unreadBadgeShowsChatCount(value: boolean) {
    this.unreadBadgeMode = value ? "chats" : "messages";
  }

  get unreadBadgeOverflowMode(): UnreadBadgeOverflowMode {
    return this.values.unreadBadgeOverflowMode;
  }

  set unreadBadgeOverflowMode(value: UnreadBadgeOverflowMode) {
    this.values.unreadBadgeOverflowMode = value;
    this.save("unreadBadgeOverflowMode", value);
  }

  get capUnreadBadgeAt99(): boolean {
    return this.values.unreadBadgeOverflowMode === "capped";
  }

  set capUnreadBadgeAt99(value: boolean) {
    this.unreadBadgeOverflowMode = value ? "capped" : "exact";
  }

  get chatWallpaperId(): string {
    return this.values.chatWallpaperId;
  }

  set chatWallpaperId(value: string) {
    if (value === this.values.chatWallpaperId) return;
    this.values.chatWallpaperId = value;
    this.save("chatWallpaperId", value);
  }

  get reduceTransparency(): boolean {
    return this.values.reduceTransparency;
  }

  set reduceTransparency(value: boolean) {
    if (value === this.values.reduceTransparency) return;
    this.values.reduceTransparency = value;
    this.save("reduceTransparency", value);
  }

  get monospaceFontChoice(): AppMonospaceFontChoice {
    return this.values.monospaceFontChoice;
  }

  set monospaceFontChoice(value: AppMonospaceFontChoice) {
    this.values.monospaceFontChoice = value;
    this.save("monospaceFontChoice", value);
  }

  /** An installed family or one of the web catalogue, in stored form. */
  get customMonospaceFontFamily(): string {
    return this.values.customMonospaceFontFamily;
  }

  set customMonospaceFontFamily(value: string) {
    this.values.customMonospaceFontFamily = value.trim();
    this.save("customMonospaceFontFamily", this.values.customMonospaceFontFamily);
  }

  get effectiveMonospaceFontLabel(): string {
    if (this.values.monospaceFontChoice === "custom" && this.values.customMonospaceFontFamily)
      return displayStoredFontFamily(this.values.customMonospaceFontFamily);
    return AppStrings.t(AppMonospaceFontChoice.fonts[this.values.monospaceFontChoice].label);
  }

  /** An installed family or one of the web catalogue, in stored form. */
  setCustomMonospaceFont(family: string): void {
    this.customMonospaceFontFamily = family;
    this.monospaceFontChoice = "custom";
  }

  /** The families of code text, best first. */
  get codeFontFamilyChain(): string[] {
    return codeFontChain(this.values.monospaceFontChoice, this.values.customMonospaceFontFamily);
  }

  /** The user's own families in stored form, the interface font first. */
  get fontFallbackChain(): readonly string[] {
    return this.values.fontFallbackChain;
  }

  setFontFallbackChain(families: readonly string[]): void {
    this.values.fontFallbackChain = uniqueFamilies(families);
    this.save("fontFallbackChain", this.values.fontFallbackChain);
  }

  addFontToFallbackChain(family: string): void {
    this.setFontFallbackChain([...this.values.fontFallbackChain, family]);
  }

  moveFontInFallbackChain(from: number, to: number): void {
    const family = this.values.fontFallbackChain[from];
    if (family === undefined) return;
    const target = Math.min(Math.max(to, 0), this.values.fontFallbackChain.length - 1);
    this.setFontFallbackChain(this.values.fontFallbackChain.toSpliced(from, 1).toSpliced(target, 0, family));
  }

  removeFontFromFallbackChainAt(index: number): void {
    if (this.values.fontFallbackChain[index] === undefined) return;
    this.setFontFallbackChain(this.values.fontFallbackChain.toSpliced(index, 1));
  }

  /** The families of interface text, best first. */
  get effectiveFontFamilyChain(): string[] {
    return interfaceFontChain(
      this.values.fontFallbackChain,
      EmojiFontChoice.fontFamilies(this.values.emojiFontChoice),
    );
  }

  get effectiveFontChainLabel(): string {
    const names = this.values.fontFallbackChain.map(displayStoredFontFamily);
    if (names.length === 0) return AppStrings.t("groupManagementNotSet");
    const more = names.length > 2 ? [`+${names.length - 2}`] : [];
    return [...names.slice(0, 2), ...more].join(" / ");
  }

  get emojiFontChoice(): EmojiFontChoice {
    return this.values.emojiFontChoice;
  }

  /** The emoji fonts that can be downloaded. */
  loadEmojiFonts(): Promise<EmojiFontManifestEntry[]> {
    return this.emojiFonts.loadManifest();
  }

  /**
   * Downloads the font when needed. Until it can be drawn with, and when that fails, the choice stays; so it does when
   * something else was chosen meanwhile.
   */
  async setEmojiFont(entry: EmojiFontManifestEntry, options?: HttpOptions): Promise<void> {
    this.emojiFontWish = entry.key;
    const runtimeFamily = await this.emojiFonts.downloadAndLoad(entry, options);
    if (this.emojiFontWish !== entry.key) return;
    const { key, label, license } = entry;
    this.values.emojiFontChoice = { key, label, license, runtimeFamily };
    remember(this.preferences, "emojiFontLabel", label);
    remember(this.preferences, "emojiFontLicense", license);
    this.save("emojiFontChoice", key);
  }

  useSystemEmojiFont(): void {
    this.emojiFontWish = systemEmojiFont.key;
    this.values.emojiFontChoice = systemEmojiFont;
    remember(this.preferences, "emojiFontLabel", undefined);
    remember(this.preferences, "emojiFontLicense", undefined);
    this.save("emojiFontChoice", systemEmojiFont.key);
  }

  /** Brings back the font chosen in an earlier run, without the network. */
  async loadSelectedEmojiFontIfAvailable(): Promise<void> {
    const choice = this.values.emojiFontChoice;
    if (EmojiFontChoice.isSystem(choice)) return;
    const runtimeFamily = await this.emojiFonts.loadCached(choice.key);
    // The user may have chosen another one meanwhile.
    if (!runtimeFamily || this.values.emojiFontChoice !== choice) return;
    this.values.emojiFontChoice = { ...choice, runtimeFamily };
    this.notifyListeners();
  }
}
