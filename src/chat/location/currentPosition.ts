import type { MapPoint } from "./TileMap.tsx";

/** Where this machine is, as well as it can tell. Fails when it can't, or when the user doesn't allow it. */
export function currentPosition(): Promise<MapPoint> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      reject,
      { enableHighAccuracy: true, timeout: 10_000 },
    );
  });
}
