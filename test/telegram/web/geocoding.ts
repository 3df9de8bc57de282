import type { WebService } from "./Web.ts";

/** What a few places are called, by the language that was asked for. */
const places = [
  {
    at: [38.7139, -9.1334],
    names: {
      en: "12, Castle Street, Castelo, Lisbon, 1100-129, Portugal",
      de: "12, Burgstraße, Castelo, Lissabon, 1100-129, Portugal",
      "zh-Hans": "12, 城堡街, 里斯本, 1100-129, 葡萄牙",
    },
  },
] as const;

/** A Nominatim service: it wants to know who asks, and knows no address in the middle of the sea. */
export const geocoding: WebService = ({ method, path, query, headers }) => {
  if (method !== "GET" || path !== "/reverse") return { status: 404 };
  if (!headers["user-agent"] || headers["user-agent"] === "node") return { status: 403 };
  const [lat, lon] = [Number(query.get("lat")), Number(query.get("lon"))];
  if (!query.has("lat") || !query.has("lon") || Math.abs(lat) > 90 || Math.abs(lon) > 180)
    return { status: 400, body: { error: { code: 400, message: "Floating-point number expected" } } };
  const place = places.find(({ at }) => Math.abs(at[0] - lat) < 0.001 && Math.abs(at[1] - lon) < 0.001);
  if (!place) return { body: { error: "Unable to geocode" } };
  const language = query.get("accept-language") ?? "en";
  const name = Object.entries(place.names).find(([code]) => code === language)?.[1] ?? place.names.en;
  return { body: { lat: String(place.at[0]), lon: String(place.at[1]), display_name: name } };
};
