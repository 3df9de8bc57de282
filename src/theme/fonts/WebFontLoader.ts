import { bytesToHex } from "@noble/hashes/utils.js";
import type { Platform } from "../../platform/Platform.ts";
import { fetchFont } from "./fetchFont.ts";
import { runtimeFamilyOfWebFont } from "./fontFamilies.ts";
import { type RegisterFont, registerFont } from "./registerFont.ts";
import { faceOfVariant, parseWebFontCss, variantOf, type WebFontFace } from "./webFontCss.ts";
import webFontFamilies from "./webFontFamilies.json" with { type: "json" };

type LoaderPlatform = Pick<Platform, "files" | "http" | "settings">;

interface FontFile {
  readonly variant: string;
  readonly bytes: Uint8Array;
}

/**
 * Fonts of the web catalogue. Their files are kept directly in the application-support directory, as
 * "Open Sans_700_<checksum>.ttf": the font cache screen finds them there.
 */
export class WebFontLoader {
  /** Every family that can be loaded, in the catalogue's order. */
  readonly families: readonly string[] = webFontFamilies;

  private readonly loads = new Map<string, Promise<void>>();
  private readonly pending = new Set<Promise<void>>();

  constructor(
    private readonly platform: LoaderPlatform,
    private readonly register: RegisterFont = registerFont,
  ) {}

  /**
   * The name to draw with, at once; text changes to the font when it has arrived. A name outside the
   * catalogue is an error; whether the font came is told by `pendingLoads`.
   */
  use(family: string): string {
    if (!this.families.includes(family)) throw new Error(`No web font is called "${family}"`);
    if (!this.loads.has(family)) {
      const load = this.load(family);
      this.loads.set(family, load);
      this.pending.add(load);
      load
        // So that the next use tries again.
        .catch(() => this.loads.delete(family))
        .finally(() => this.pending.delete(load));
    }
    return runtimeFamilyOfWebFont(family);
  }

  /** Waits for the loads under way and fails when one of them does. */
  async pendingLoads(): Promise<void> {
    await Promise.all(this.pending);
  }

  private async load(family: string): Promise<void> {
    const cached = await this.readCache(family);
    const files = cached.length > 0 ? cached : await this.download(family);
    await Promise.all(
      files.map(({ variant, bytes }) =>
        this.register(runtimeFamilyOfWebFont(family), bytes, { ...faceOfVariant(variant), display: "swap" }),
      ),
    );
    // Only now: what is no font would fail again each time.
    if (files !== cached) await this.store(family, files);
  }

  private async readCache(family: string): Promise<FontFile[]> {
    const { files } = this.platform;
    const directory = files.applicationSupportDirectory;
    const found = (await files.list(directory)).flatMap(({ name, isDirectory }) => {
      const match = /^(.+)_([0-9a-z]+)_[a-fA-F0-9]{16,128}\.ttf$/.exec(name);
      return !isDirectory && match?.[1] === family ? [{ name, variant: match[2]! }] : [];
    });
    return Promise.all(
      found.map(async ({ name, variant }) => ({
        variant,
        bytes: await files.readBytes(`${directory}/${name}`),
      })),
    );
  }

  private async download(family: string): Promise<FontFile[]> {
    const address = new URL(this.platform.settings.webFontUrl);
    // A few families lack the regular weight; the service leaves out what a family hasn't.
    address.searchParams.set("family", `${family}:300,400,700,400italic`);
    const css = new TextDecoder().decode(await fetchFont(address.href, this.platform.http));
    const faces = bestFaces(parseWebFontCss(css));
    if (faces.length === 0) throw new Error(`The web font catalogue has no usable file of "${family}"`);
    return Promise.all(
      faces.map(async (face) => ({
        variant: variantOf(face),
        bytes: await fetchFont(face.url, this.platform.http),
      })),
    );
  }

  private async store(family: string, fonts: readonly FontFile[]): Promise<void> {
    const { files } = this.platform;
    for (const { variant, bytes } of fonts) {
      const name = `${family}_${variant}_${await checksum(bytes)}.ttf`;
      await files.write(`${files.applicationSupportDirectory}/${name}`, bytes);
    }
  }
}

/** Regular and bold; whatever there is when a family has no regular. */
function bestFaces(faces: readonly WebFontFace[]): readonly WebFontFace[] {
  const upright = faces.filter(({ weight, style }) => style === "normal" && weight !== "300");
  return upright.some(({ weight }) => weight === "400") ? upright : faces;
}

async function checksum(bytes: Uint8Array): Promise<string> {
  const digest = await crypto.subtle.digest("SHA-256", bytes as Uint8Array<ArrayBuffer>);
  return bytesToHex(new Uint8Array(digest));
}
