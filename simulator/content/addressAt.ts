import { pick, seedOf, whole } from "../core/random.ts";

const streets = [
  "Harbour Street",
  "Mill Lane",
  "Station Road",
  "Orchard Walk",
  "Canal Street",
  "Lighthouse Way",
];

/** What the place in a geocoding request is called: always the same, and some streets away another. */
export function addressAt(url: string): string {
  const { searchParams } = new URL(url);
  const near = (name: string) => Number(searchParams.get(name)).toFixed(3);
  const seed = seedOf(`${near("lat")} ${near("lon")}`);
  return `${whole(80, seed) + 1}, ${pick(streets, seed, 1)}, Gothenburg, Sweden`;
}
