import type { Written } from "../scheme/Tl.ts";

/** What belongs to no other topic of a forum is in this one. */
export const generalTopic = 1;

/** A topic of a forum. Its id is that of the message that opened it. */
export interface ServerTopic {
  readonly id: number;
  title: string;
  readonly creator: number;
  /** Seconds since 1970. */
  readonly date: number;
  readInbox: number;
  readOutbox: number;
  mutedUntil?: number;
  draft?: Written<"DraftMessage">;
  isPinned?: boolean;
  isClosed?: boolean;
  isHidden?: boolean;
}

export const newGeneralTopic = (creator: number, date: number, readInbox = generalTopic): ServerTopic => ({
  id: generalTopic,
  title: "General",
  creator,
  date,
  readInbox,
  readOutbox: 0,
});
