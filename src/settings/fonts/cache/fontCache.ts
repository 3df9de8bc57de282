import { AppMonospaceFontChoice, webFamilyOf } from "../../../theme/fonts/fontFamilies.ts";
import type { WebFontFile } from "../../../theme/fonts/webFontFiles.ts";
import type { ThemeController } from "../../../theme/ThemeController.ts";

/** A downloaded family. */
export interface CachedFont {
  readonly name: string;
  readonly files: readonly WebFontFile[];
  readonly bytes: number;
  readonly modifiedMs: number;
  readonly isInUse: boolean;
}

/** Those in use first, then by name. */
export async function readFontCache(theme: ThemeController): Promise<CachedFont[]> {
  const families = new Map<string, WebFontFile[]>();
  for (const file of await theme.webFonts.files()) {
    const key = plain(file.family);
    families.set(key, [...(families.get(key) ?? []), file]);
  }
  const inUse = familiesInUse(theme);
  const fonts = [...families].map(
    ([key, files]): CachedFont => ({
      name: files[0]!.family,
      files,
      bytes: files.reduce((sum, file) => sum + file.bytes, 0),
      modifiedMs: Math.max(...files.map(({ modifiedMs }) => modifiedMs)),
      // Rather one too many is kept: families that belong together begin with the same name.
      isInUse: inUse.some((family) => key.includes(family)),
    }),
  );
  const order = ({ name, isInUse }: CachedFont) => `${isInUse ? 0 : 1}${name.toLowerCase()}`;
  return fonts.sort((a, b) => (order(a) < order(b) ? -1 : 1));
}

/** Deletes what isn't in use by now, and tells whether all of it is gone. */
export async function deleteFonts(theme: ThemeController, names: readonly string[]): Promise<boolean> {
  const fonts = (await readFontCache(theme)).filter(({ name, isInUse }) => !isInUse && names.includes(name));
  const results = await Promise.allSettled(fonts.map(({ files }) => theme.webFonts.deleteFiles(files)));
  return results.every(({ status }) => status === "fulfilled");
}

function familiesInUse(theme: ThemeController): string[] {
  const { fontFallbackChain, monospaceFontChoice, customMonospaceFontFamily, webFonts } = theme;
  const codeFont =
    monospaceFontChoice === "custom"
      ? customMonospaceFontFamily
      : AppMonospaceFontChoice.fonts[monospaceFontChoice].webFamily;
  return [...fontFallbackChain, codeFont ?? ""]
    .map((stored) => webFamilyOf(stored) ?? stored)
    .filter((family) => webFonts.has(family))
    .map(plain);
}

/** Without what file systems and people write in different ways. */
function plain(family: string): string {
  return family.toLowerCase().replace(/[^a-z0-9]+/g, "");
}
