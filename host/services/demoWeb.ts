import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { HostServices } from "../../protocol/HostServices.ts";

type Web = Pick<HostServices, "http.request">;

const ownNames = ["127.0.0.1", "localhost", "[::1]"];

/** The web of the demo: maps and addresses are simulated, and only servers on this machine are asked. */
export function demoWeb(settings: Pick<BuildSettings, "mapTileUrl" | "geocodingUrl">, web: Web): Web {
  return {
    "http.request": async (request) => {
      const { hostname } = new URL(request.url);
      if (ownNames.includes(hostname)) return web["http.request"](request);
      const isFor = (service: string) => service !== "" && request.url.startsWith(`${service}/`);
      const answer = (bytes: Uint8Array) => ({ status: 200, headers: {}, bytes });
      if (isFor(settings.mapTileUrl)) {
        const { mapTile } = await import("../../simulator/media/map.ts");
        return answer(mapTile());
      }
      if (isFor(settings.geocodingUrl)) {
        const { addressAt } = await import("../../simulator/content/addressAt.ts");
        return answer(new TextEncoder().encode(JSON.stringify({ display_name: addressAt(request.url) })));
      }
      throw new Error(`The demo doesn't ask ${hostname}: nothing leaves this machine`);
    },
  };
}
