import { useAccount } from "../models/useAccount.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import type { Party } from "./Person.ts";
import { usePeople } from "./usePeople.ts";
import { writerOf } from "./writerOf.ts";

/** Who wrote a message, as a list of messages shows them; the chat's title stands for whoever isn't known. */
export function useWriter(message: ChatMessage, chatTitle: string): Pick<Party, "name" | "photo"> {
  const { id = 0, name } = writerOf(message, useAccount().people.myId);
  const party = usePeople(id, (people) => people.party(id));
  return { name: party?.name || name || chatTitle, photo: party?.photo };
}
