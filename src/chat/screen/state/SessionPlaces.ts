/** Where the user left a chat: at this message, whose upper edge was `top` pixels below that of the view. */
export interface SessionPlace {
  readonly messageId: number;
  readonly top: number;
}

/** Where the user left the chats of an account, for as long as the program runs. */
export class SessionPlaces {
  private readonly places = new Map<number, SessionPlace>();

  get(chatId: number): SessionPlace | undefined {
    return this.places.get(chatId);
  }

  /** Without a place the chat opens by what was read. */
  set(chatId: number, place: SessionPlace | undefined): void {
    if (place) this.places.set(chatId, place);
    else this.places.delete(chatId);
  }
}
