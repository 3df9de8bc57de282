import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptView } from "./TranscriptView.ts";

// All distances are in layout pixels.

/** So near to an end, the reader waits for what comes there. */
const waits = 200;
/** Who is so near to the newest message needs no button for it. */
const near = 120;
/** Further from the end than this, the newest message counts as out of sight: who always opens chats there expects to see it whole. */
const reach = { openAtLatest: 24, other: 80 };

/** What floats over the messages. */
export interface Floating {
  /** A button leads to the newest messages. */
  readonly showsJump: boolean;
  /** Another one leads to what is unread there. */
  readonly unread: "above" | "below" | undefined;
  /** How much is unread; 0 without that button. */
  readonly unreadCount: number;
  /** What the reader waits for. */
  readonly awaited: "older" | "newer" | "jump" | undefined;
}

interface Reader {
  readonly view: TranscriptView;
  readonly distanceToEnd: number;
  /** Chats open at the newest message. */
  readonly openAtLatest: boolean;
  /** What they asked for isn't there yet. */
  readonly isJumping: boolean;
  /** The first unread message, if there is one, lies above the view. */
  readonly isBelowUnread: boolean;
}

/** What floats over the messages while the reader is there. */
export function floatingOver(model: ChatViewModel, reader: Reader): Floating {
  const { view, distanceToEnd, openAtLatest } = reader;
  const { olderEnd, newerEnd, hasNewerMessages } = model;
  const unread = () => {
    if (model.unreadCount === 0) return undefined;
    if (reader.isBelowUnread) return "above";
    return hasNewerMessages || distanceToEnd > reach[openAtLatest ? "openAtLatest" : "other"]
      ? "below"
      : undefined;
  };
  const awaited = () => {
    if (reader.isJumping) return "jump";
    if (olderEnd.state === "loading" && view.offset < waits) return "older";
    return newerEnd.state === "loading" && distanceToEnd < waits ? "newer" : undefined;
  };
  return {
    showsJump: hasNewerMessages || distanceToEnd > near,
    unread: unread(),
    unreadCount: unread() ? model.unreadCount : 0,
    awaited: awaited(),
  };
}
