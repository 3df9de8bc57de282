/*
 * Finds the chat that belongs to a supergroup id, or refuses with 400.
 */
import { refuse } from "../core/requests.ts";
import { type Chat, supergroupChatId } from "./Chat.ts";
import type { World } from "./World.ts";

export function chatOfSupergroup(world: World, id: number): Chat {
  return world.chats.find(supergroupChatId(id)) ?? refuse(400, "Supergroup not found");
}
