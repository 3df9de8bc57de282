import type { Written } from "../scheme/Tl.ts";

/** A user, or a channel with its id below 0. */
export function peerOf(id: number): Written<"Peer"> {
  return id > 0 ? { _: "peerUser", user_id: id } : { _: "peerChannel", channel_id: -id };
}
