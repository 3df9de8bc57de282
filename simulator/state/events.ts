import type * as td from "../../protocol/generated/td.ts";
import { fromUser } from "../world/message.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

/** Writes down what the user did, for the administrators. */
export function noteEvent(world: World, chat: Chat, action: td.ChatEventAction): void {
  chat.events.unshift({
    "@type": "chatEvent",
    // Above those of the past.
    id: String(1_000_000 + chat.events.length),
    date: world.now(),
    member_id: fromUser(world.users.me),
    action,
  });
}
