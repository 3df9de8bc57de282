/*
 * Fills an empty world in a fixed order: the owner and the other people, then the planned chats,
 * the special chats and stories, and finally whatever bulk the options ask for. Every step writes
 * into the same world object. The bulk steps for chats and contacts count what is already present
 * and add the difference, so they have to follow the steps that create the rest.
 */
import { waves } from "../content/media.ts";
import type { SimulatorOptions } from "../SimulatorOptions.ts";
import type { World } from "../state/World.ts";
import { addBakeryBot } from "./addBakeryBot.ts";
import { addGroup, addPrivateChat } from "./addChats.ts";
import { addPhotoDiary } from "./addPhotoDiary.ts";
import { addStories } from "./addStories.ts";
import { groupPlans, privatePlans } from "./chatPlans.ts";
import { keepOut } from "./keepOut.ts";
import { addManyChannels, addManyChats, addManyContacts } from "./manyChats.ts";
import { addPeople, addPerson } from "./people.ts";
import { fillScrapbook } from "./scrapbook.ts";
import {
  addComments,
  addFolders,
  addSavedMessages,
  addSecretChat,
  addService,
  addTramBot,
  townTalk,
} from "./specialChats.ts";

export interface Owner {
  /**
   * Handed to addPerson for the owner's own record, and used nowhere else here.
   */
  readonly phone: string;
  readonly name?: readonly [first: string, last: string];
}

/**
 * Equals the largest count among the plans, that of Canal Street 14.
 */
const longestHistory = 200_000;

/** Mara's world, in which every screen has something to show. */
export function buildWorld(world: World, options: SimulatorOptions, owner: Owner): void {
  // An owner named Ann with an empty last name becomes Ann without a trailing space. The fallback
  // is for an owner without a name field.
  const name = owner.name?.join(" ").trim() ?? "Mara Lindqvist";
  const bio = "Maps, trams and too many plants.";
  const { isPremium } = options;
  const me = { face: 7, name, username: "maralindqvist", bio, isPremium };
  addPerson(world, world.users.me, "me", me, owner.phone);
  addPeople(world);
  for (const plan of privatePlans) addPrivateChat(world, plan);
  for (const plan of groupPlans) {
    // Only an absent history option falls back; a history of 0 is passed on as 0.
    const chat = addGroup(world, plan, options.history ?? longestHistory);
    if (plan.title === "Scrapbook") {
      fillScrapbook(world, chat);
      // Set after filling, with no upper limit on what stays local.
      chat.keepLocal(Number.POSITIVE_INFINITY);
    }
    if (plan.title === "Slow Kitchen") addComments(world, plan.id);
    if (plan.title === "The Canal Courier") addComments(world, plan.id, townTalk);
  }
  addSavedMessages(world);
  addService(world);
  addSecretChat(world);
  addTramBot(world);
  if (options.shop) addBakeryBot(world, options.shop);
  addFolders(world);
  keepOut(world);
  addStories(world);
  world.stickers.savedAnimations = [waves(world.files)];
  if (options.photos) addPhotoDiary(world, options.photos);
  if (options.stickers) world.stickers.addCrowd(options.stickers);
  for (let set = 1; set <= (options.stickerSets ?? 0); set++) world.stickers.addCrowd(100, `Crowd ${set}`);
  // Adds contacts as well as chats, so addManyContacts has to come after it to reach its total.
  if (options.chats) addManyChats(world, options.chats);
  if (options.channels) addManyChannels(world, options.channels);
  if (options.contacts) addManyContacts(world, options.contacts);
}
