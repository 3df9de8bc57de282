import type { ServerMessage } from "../world/ServerMessage.ts";

/** A message and those that were sent together with it. */
export const albumOf = (one: ServerMessage, all: readonly ServerMessage[]): readonly ServerMessage[] =>
  one.albumId ? all.filter(({ albumId }) => albumId === one.albumId) : [one];
