import type { Place } from "../Words.ts";

/** May become a large one. */
export const smallGroup = "Lindqvists";

/** Where the user writes into a field. */
export const places: readonly Place[] = [
  { title: "Oscar Nyström" },
  { title: "Canal Street 14" },
  { title: smallGroup },
  { title: "Community Garden", topic: 1 },
  { title: "Community Garden", topic: 2 },
];

export const ownChannel = "Mara's Plants";
/** Holds the comments on a channel's posts. */
export const commented = "Slow Kitchen Chat";

/** Every chat in which there may be words. */
export const titles: readonly string[] = [
  ...new Set(places.map(({ title }) => title)),
  ownChannel,
  commented,
];
