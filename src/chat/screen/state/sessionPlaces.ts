/** Where the user left a chat: at this message, whose upper edge was `top` pixels below that of the view. */
export interface SessionPlace {
  readonly messageId: number;
  readonly top: number;
}

/** For as long as the program runs. Two accounts may be in the same chat. */
const places = new Map<string, SessionPlace>();

const keyOf = (slot: number, chatId: number) => `${slot} ${chatId}`;

export const sessionPlaces = {
  get: (slot: number, chatId: number): SessionPlace | undefined => places.get(keyOf(slot, chatId)),

  /** Without a place the chat opens by what was read. */
  set(slot: number, chatId: number, place: SessionPlace | undefined): void {
    if (place) places.set(keyOf(slot, chatId), place);
    else places.delete(keyOf(slot, chatId));
  },
};
