import { ChatMessage } from "../records/ChatMessage.ts";
import type { People } from "./People.ts";

/** Where a message was forwarded from. A signature alone could be anybody's. */
export function originName(message: ChatMessage, people: Pick<People, "party">): string | undefined {
  const id = ChatMessage.originId(message);
  if (id === undefined) return message.forwardSenderName;
  const { forwardSignature: signature } = message;
  const name = people.party(id)?.name;
  return name && signature ? `${name} (${signature})` : (name ?? signature);
}
