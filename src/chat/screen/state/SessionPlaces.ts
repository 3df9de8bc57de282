import { placeOf } from "../../model/placeOf.ts";

/** Where the user left a chat: at this message, whose upper edge was `top` pixels below that of the view. */
export interface SessionPlace {
  readonly messageId: number;
  readonly top: number;
}

/** Where the user left the chats and topics of an account, for as long as the program runs. */
export class SessionPlaces {
  private readonly places = new Map<string, SessionPlace>();

  get(chatId: number, topicId?: number): SessionPlace | undefined {
    return this.places.get(placeOf(chatId, topicId));
  }

  /** Without a place the chat opens by what was read. */
  set(chatId: number, topicId: number | undefined, place: SessionPlace | undefined): void {
    if (place) this.places.set(placeOf(chatId, topicId), place);
    else this.places.delete(placeOf(chatId, topicId));
  }
}
