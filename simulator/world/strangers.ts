/*
 * Makes up strangers for the simulated world, each with a name drawn by index from two lists and
 * with every third lacking a photo.
 */
import { pick } from "../core/random.ts";
import type { World } from "../state/World.ts";
import { firstNames, lastNames } from "./manyChats.ts";
import { addPerson } from "./people.ts";

export const strangerName = (index: number) => `${pick(firstNames, 21, index)} ${pick(lastNames, 22, index)}`;

/**
 * With index 0, 3 or 6 the person has no photo; 1 and 2 have one.
 */
export function addStranger(world: World, id: number, index: number): void {
  addPerson(world, id, `stranger ${index}`, { name: strangerName(index), hasNoPhoto: index % 3 === 0 });
}
