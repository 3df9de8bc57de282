import type { BuildSettings } from "../../platform/Platform.ts";
import type { WebServices } from "../../platform/WebServices.ts";
import { mapUserAgent } from "./mapUserAgent.ts";
import type { MapPoint } from "./TileMap.tsx";

/** The address of a location in a language, from its house to its country; undefined when nobody knows it. */
export async function findAddress(
  { latitude, longitude }: MapPoint,
  language: string,
  { http, settings }: { http: WebServices; settings: Pick<BuildSettings, "geocodingUrl"> },
): Promise<string | undefined> {
  if (settings.geocodingUrl === "") return undefined;
  const query = new URLSearchParams({
    format: "jsonv2",
    lat: latitude.toFixed(6),
    lon: longitude.toFixed(6),
    "accept-language": language,
    zoom: "18",
  });
  const { display_name: name } = await http.json({
    door: "addresses",
    url: `${settings.geocodingUrl}/reverse?${query}`,
    headers: { "user-agent": mapUserAgent },
    maxBytes: 64 * 1024,
  });
  return typeof name === "string" ? name.trim() || undefined : undefined;
}

/** The first part of an address that says more than a house number. Languages part them differently. */
export function shortAddress(address: string): string {
  const parts = address.split(/[,，、،]/).map((part) => part.trim());
  return parts.find((part) => /\p{L}{2}/u.test(part)) ?? address;
}
