import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { HostServices } from "../../protocol/HostServices.ts";

type Web = Pick<HostServices, "http.request">;

const ownNames = ["127.0.0.1", "localhost", "[::1]"];

/** The web of the demo: maps are simulated, and only servers on this machine are asked. */
export function demoWeb(settings: Pick<BuildSettings, "mapTileUrl">, web: Web): Web {
  return {
    "http.request": async (request) => {
      const { hostname } = new URL(request.url);
      if (ownNames.includes(hostname)) return web["http.request"](request);
      if (!settings.mapTileUrl || !request.url.startsWith(`${settings.mapTileUrl}/`))
        throw new Error(`The demo doesn't ask ${hostname}: nothing leaves this machine`);
      const { mapTile } = await import("../../simulator/media/map.ts");
      return { status: 200, headers: {}, bytes: mapTile() };
    },
  };
}
