import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { HostServices } from "../../protocol/HostServices.ts";

type Web = Pick<HostServices, "http.request">;

/** Where the demo's list of emoji fonts seems to lie. */
export const demoEmojiFonts = "https://fonts.example/emoji.json";

const ownNames = ["127.0.0.1", "localhost", "[::1]"];

/** The web of the demo: maps, addresses and a few fonts are simulated, and only servers on this machine are asked. */
export function demoWeb(
  settings: Pick<BuildSettings, "mapTileUrl" | "geocodingUrl" | "webFontUrl" | "emojiFontManifestUrl">,
  web: Web,
): Web {
  return {
    "http.request": async (request, options) => {
      const { hostname } = new URL(request.url);
      if (ownNames.includes(hostname)) return web["http.request"](request, options);
      const isFor = (service: string) => service !== "" && request.url.startsWith(`${service}/`);
      const answer = (bytes: Uint8Array) => ({ status: 200, bytes });
      if (isFor(settings.mapTileUrl)) {
        const { mapTile } = await import("../../simulator/media/map.ts");
        return answer(mapTile());
      }
      if (isFor(settings.geocodingUrl)) {
        const { addressAt } = await import("../../simulator/content/addressAt.ts");
        return answer(new TextEncoder().encode(JSON.stringify({ display_name: addressAt(request.url) })));
      }
      const { fontsOfDemo } = await import("../../simulator/content/fontsOfDemo.ts");
      const fonts = await fontsOfDemo(request.url, settings);
      if (fonts) return answer(fonts);
      throw new Error(`The demo doesn't ask ${hostname}: nothing leaves this machine`);
    },
  };
}
