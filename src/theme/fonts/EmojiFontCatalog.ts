import type { HttpOptions, Platform } from "../../platform/Platform.ts";
import { EmojiFontChoice } from "./EmojiFontChoice.ts";
import { type EmojiFontManifestEntry, isSafeKey, parseEmojiFontManifest } from "./emojiFontManifest.ts";
import { fontLimits } from "./fontLimits.ts";
import { type RegisterFont, registerFont } from "./registerFont.ts";

type CatalogPlatform = Pick<Platform, "files" | "http" | "settings">;

const largestManifest = 1024 * 1024;

/** Emoji fonts that can be downloaded, and the cache of those that were. */
export class EmojiFontCatalog {
  private readonly registered = new Set<string>();

  constructor(
    private readonly platform: CatalogPlatform,
    private readonly register: RegisterFont = registerFont,
  ) {}

  /** The catalogue as it is now, or as it was last seen when it can't be reached. A build may have none. */
  async loadManifest(): Promise<EmojiFontManifestEntry[]> {
    const { files, http, settings } = this.platform;
    if (!settings.emojiFontManifestUrl && !(await files.exists(this.manifestPath))) return [];
    try {
      const manifest = await http.text({ door: "fonts", url: this.manifestUrl, maxBytes: largestManifest });
      const entries = parseEmojiFontManifest(manifest);
      await files.write(this.manifestPath, manifest);
      return entries;
    } catch (error) {
      if (!(await files.exists(this.manifestPath))) throw error;
      return parseEmojiFontManifest(await files.readText(this.manifestPath));
    }
  }

  /** Gives the family under which the font can be used. */
  async downloadAndLoad(entry: EmojiFontManifestEntry, options?: HttpOptions): Promise<string> {
    const { files, http } = this.platform;
    const target = `${this.directory}/${entry.key}.${entry.extension}`;
    if (await files.exists(target)) return this.registerFile(entry.key, target);
    const bytes = await http.bytes({ door: "fonts", url: entry.url, ...fontLimits }, options);
    // Before it is kept: what is no font would fail again each time.
    const family = await this.registerBytes(entry.key, bytes);
    await files.write(target, bytes);
    return family;
  }

  /** The family of a font that was downloaded earlier; never asks the network. */
  async loadCached(key: string): Promise<string | undefined> {
    if (key === "system" || !isSafeKey(key)) return undefined;
    const entries = await this.platform.files.list(this.directory);
    const file = entries.find(({ name, isDirectory }) => !isDirectory && isFontFileOf(key, name));
    return file && this.registerFile(key, `${this.directory}/${file.name}`);
  }

  private async registerFile(key: string, path: string): Promise<string> {
    const family = EmojiFontChoice.runtimeFamilyForKey(key);
    if (this.registered.has(family)) return family;
    return this.registerBytes(key, await this.platform.files.readBytes(path));
  }

  private async registerBytes(key: string, bytes: Uint8Array): Promise<string> {
    const family = EmojiFontChoice.runtimeFamilyForKey(key);
    await this.register(family, bytes);
    this.registered.add(family);
    return family;
  }

  private get manifestUrl(): string {
    const url = this.platform.settings.emojiFontManifestUrl;
    if (!url) throw new Error("This build has no emoji font catalogue");
    return url;
  }

  private get directory(): string {
    return `${this.platform.files.applicationSupportDirectory}/emoji_fonts`;
  }

  private get manifestPath(): string {
    return `${this.directory}/manifest.json`;
  }
}

/** The rest of the name is the extension alone: ".ttf.tmp" is a download that never finished. */
function isFontFileOf(key: string, name: string): boolean {
  return name.startsWith(`${key}.`) && /^(?!tmp$)[A-Za-z0-9]+$/.test(name.slice(key.length + 1));
}
