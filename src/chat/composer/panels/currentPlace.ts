import { currentPosition } from "../../location/currentPosition.ts";
import type { MapPoint } from "../../location/TileMap.tsx";

const fallback: MapPoint = { latitude: 39.9087, longitude: 116.3975 };
/** A map that opens elsewhere is better than none. */
const patienceMs = 5_000;

/** Where the user is, as far as the browser may and can tell soon; else a place to begin from. */
export function currentPlace(): Promise<MapPoint> {
  const tooLate = new Promise<MapPoint>((resolve) => setTimeout(() => resolve(fallback), patienceMs));
  return Promise.race([currentPosition().catch(() => fallback), tooLate]);
}
