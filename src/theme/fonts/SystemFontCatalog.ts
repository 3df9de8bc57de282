import { platform } from "../../platform/Platform.ts";
import { uniqueFamilies } from "./fontChains.ts";

export const SystemFontCatalog = {
  /** The installed font families, by name; none when the machine can't tell. */
  async loadFonts(): Promise<string[]> {
    try {
      const names = await platform().channels["zelk/fonts"].listFonts();
      const byLowerCase = uniqueFamilies(names).map((name) => [name.toLowerCase(), name] as const);
      return byLowerCase.sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0)).map(([, name]) => name);
    } catch {
      return [];
    }
  },
};
