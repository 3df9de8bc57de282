import { type NativeChannels, platform } from "../../platform/Platform.ts";
import { uniqueFamilies } from "./fontChains.ts";

export const SystemFontCatalog = {
  /** The installed font families, by name; none when the machine can't tell. */
  async loadFonts(channels: NativeChannels = platform().channels): Promise<string[]> {
    try {
      const names = await channels.invoke("zelk/fonts", "listFonts");
      if (!Array.isArray(names)) return [];
      const byLowerCase = uniqueFamilies(names.filter((name) => typeof name === "string")).map(
        (name) => [name.toLowerCase(), name] as const,
      );
      return byLowerCase.sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0)).map(([, name]) => name);
    } catch {
      return [];
    }
  },
};
