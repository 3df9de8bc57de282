import { bytesToHex } from "@noble/hashes/utils.js";
import type { HttpOptions, Platform } from "../../platform/Platform.ts";
import { runtimeFamilyOfWebFont } from "./fontFamilies.ts";
import { fontLimits } from "./fontLimits.ts";
import { type RegisterFont, registerFont } from "./registerFont.ts";
import { faceOfVariant, parseWebFontCss, variantOf, type WebFontFace } from "./webFontCss.ts";
import webFontFamilies from "./webFontFamilies.json" with { type: "json" };
import { listWebFontFiles, type WebFontFile, webFontFileName } from "./webFontFiles.ts";

type LoaderPlatform = Pick<Platform, "files" | "http" | "settings">;

const largestStyleSheet = 256 * 1024;

interface FontFile {
  readonly variant: string;
  readonly bytes: Uint8Array;
}

interface Load {
  readonly end: Promise<void>;
  readonly cancelling: AbortController;
  readonly followers: Set<(fraction: number) => void>;
}

/**
 * Fonts of the web catalogue. Their files are kept directly in the application-support directory, as
 * "Open Sans_700_<checksum>.ttf": the font cache screen finds them there.
 */
export class WebFontLoader {
  /** Every family that can be loaded, in the catalogue's order. */
  readonly families: readonly string[] = webFontFamilies;

  private readonly known = new Set(this.families);
  private readonly loads = new Map<string, Load>();

  constructor(
    private readonly platform: LoaderPlatform,
    private readonly register: RegisterFont = registerFont,
  ) {}

  has(family: string): boolean {
    return this.known.has(family);
  }

  /**
   * The name to draw with, at once; text changes to the font when it has arrived. A name outside the
   * catalogue is an error; whether the font came is told by `load`.
   */
  use(family: string): string {
    this.begin(family);
    return runtimeFamilyOfWebFont(family);
  }

  /** Resolves when text can be drawn with the font. Giving up ends the load for whoever else waits for it, too. */
  async load(family: string, { onProgress, signal }: HttpOptions = {}): Promise<void> {
    const { end, cancelling, followers } = this.begin(family);
    const cancel = () => cancelling.abort(signal?.reason);
    if (onProgress) followers.add(onProgress);
    signal?.addEventListener("abort", cancel);
    try {
      await end;
    } finally {
      signal?.removeEventListener("abort", cancel);
    }
  }

  /** The downloaded files of all families. */
  files(): Promise<WebFontFile[]> {
    return listWebFontFiles(this.platform.files);
  }

  /** Deletes files of a family. It can still be drawn with, and is downloaded again when it is next chosen. */
  async deleteFiles(files: readonly WebFontFile[]): Promise<void> {
    for (const { family } of files) this.loads.delete(family);
    // One that stays doesn't keep the others.
    const results = await Promise.allSettled(files.map(({ path }) => this.platform.files.delete(path)));
    const refusal = results.find(({ status }) => status === "rejected");
    if (refusal) throw (refusal as PromiseRejectedResult).reason;
  }

  private begin(family: string): Load {
    if (!this.has(family)) throw new Error(`No web font is called "${family}"`);
    const running = this.loads.get(family);
    if (running) return running;
    const followers: Load["followers"] = new Set();
    const cancelling = new AbortController();
    const onProgress = (fraction: number) => {
      for (const tell of followers) tell(fraction);
    };
    const end = this.fetch(family, { onProgress, signal: cancelling.signal });
    const load = { end, cancelling, followers };
    this.loads.set(family, load);
    // So that the next use tries again.
    end.catch(() => this.loads.get(family) === load && this.loads.delete(family));
    return load;
  }

  private async fetch(family: string, options: HttpOptions): Promise<void> {
    const cached = await this.readCache(family);
    const fonts = cached.length > 0 ? cached : await this.download(family, options);
    options.signal?.throwIfAborted();
    await Promise.all(
      fonts.map(({ variant, bytes }) =>
        this.register(runtimeFamilyOfWebFont(family), bytes, { ...faceOfVariant(variant), display: "swap" }),
      ),
    );
    // Only now: what is no font would fail again each time.
    if (fonts !== cached) await this.store(family, fonts);
  }

  private async readCache(family: string): Promise<FontFile[]> {
    const found = (await this.files()).filter((file) => file.family === family && file.variant !== "");
    return Promise.all(
      found.map(async ({ path, variant }) => ({
        variant,
        bytes: await this.platform.files.readBytes(path),
      })),
    );
  }

  private async download(family: string, { onProgress, signal }: HttpOptions): Promise<FontFile[]> {
    const address = new URL(this.platform.settings.webFontUrl);
    // A few families lack the regular weight; the service leaves out what a family hasn't.
    address.searchParams.set("family", `${family}:300,400,700,400italic`);
    const { http } = this.platform;
    const css = await http.text(
      { door: "fonts", url: address.href, maxBytes: largestStyleSheet },
      { signal },
    );
    const faces = bestFaces(parseWebFontCss(css));
    if (faces.length === 0) throw new Error(`The web font catalogue has no usable file of "${family}"`);
    const fractions = faces.map(() => 0);
    return Promise.all(
      faces.map(async (face, index) => {
        const follow = (fraction: number) => {
          fractions[index] = fraction;
          onProgress?.(fractions.reduce((sum, each) => sum + each, 0) / faces.length);
        };
        const bytes = await http.bytes(
          { door: "fonts", url: face.url, ...fontLimits },
          { signal, onProgress: follow },
        );
        return { variant: variantOf(face), bytes };
      }),
    );
  }

  /** All files set out together: a family of which only some are there would stay without the others. */
  private async store(family: string, fonts: readonly FontFile[]): Promise<void> {
    const { files } = this.platform;
    const names = await Promise.all(
      fonts.map(async ({ variant, bytes }) => webFontFileName(family, variant, await checksum(bytes))),
    );
    const paths = names.map((name) => `${files.applicationSupportDirectory}/${name}`);
    const written = await Promise.allSettled(
      paths.map((path, index) => files.write(path, fonts[index]!.bytes)),
    );
    const failure = written.find((result) => result.status === "rejected");
    if (!failure) return;
    await Promise.allSettled(paths.map((path) => files.delete(path)));
    throw failure.reason;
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
