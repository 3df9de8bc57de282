import type { SimulatorOptions } from "../SimulatorOptions.ts";
import type { World } from "../state/World.ts";
import { addGroup, addPrivateChat } from "./addChats.ts";
import { groupPlans, privatePlans } from "./chatPlans.ts";
import { addPeople, addPerson } from "./people.ts";

export interface Owner {
  readonly phone: string;
  readonly name?: readonly [first: string, last: string];
}

const longestHistory = 200_000;

export function buildWorld(world: World, options: SimulatorOptions, owner: Owner): void {
  const name = owner.name?.join(" ").trim() ?? "Mara Lindqvist";
  addPerson(world, world.users.me, "me", { name, username: "maralindqvist", bio: "Maps, trams and too many plants." }, owner.phone);
  addPeople(world);
  for (const plan of privatePlans) addPrivateChat(world, plan);
  for (const plan of groupPlans) addGroup(world, plan, options.history ?? longestHistory);
}
