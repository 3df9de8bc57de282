import type { Place } from "../Words.ts";

/** May become a large one. */
export const smallGroup = "Lindqvists";
export const largeGroup = "Slow Hikers";
export const ownChannel = "Mara's Plants";
/** The user is an ordinary member there, whom somebody may put out. */
export const strangersGroup = "Transit app";
export const forum = "Community Garden";
/** Somebody may delete it. */
export const passingTopic = 4;
export const savedMessages = "Saved Messages";
/** Holds the comments on a channel's posts. */
export const commented = "Slow Kitchen Chat";

/** Where the user writes into a field. */
const usual: readonly Place[] = [
  { title: "Oscar Nyström" },
  { title: "Canal Street 14" },
  { title: smallGroup },
  { title: forum, topic: 1 },
  { title: forum, topic: 2 },
];

const unusual: readonly Place[] = [
  { title: savedMessages },
  { title: ownChannel },
  { title: largeGroup },
  { title: strangersGroup },
  { title: forum, topic: passingTopic },
];

/** Those of one walk: with too many, little happens in each. */
export function choosePlaces(pick: <T>(from: readonly T[]) => T, users: number): readonly Place[] {
  if (users === 1) return [...new Set([pick(usual), pick(usual), pick(usual), pick(unusual), pick(unusual)])];
  const first = [usual[0]!, pick(usual), pick(unusual)];
  return [...new Set(first)].flatMap((place) => [place, { ...place, user: 1 }]);
}

/** Every chat in which there may be words. */
export const titles: readonly string[] = [
  ...new Set([...usual, ...unusual].map(({ title }) => title)),
  commented,
];
