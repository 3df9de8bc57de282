import type { TranscriptRow } from "../../chat/transcript/TranscriptRow.ts";
import { Post } from "../postCard/Post.ts";
import { pictureLayout } from "../postCard/PostContent.tsx";
import type { FeedState } from "./MergedFeed.ts";

/** A post, or what stands below the last one. */
export type FeedRecord = Post | Exclude<FeedState, "idle">;

const gap = 10;
const headAndActions = 120;
const lineHeight = 22;
const mostLines = 8;
/** Of a card in a wide window. */
const widestCard = 620;

/** The width of a card in a feed of this width. */
export function cardWidth(feedWidth: number): number {
  return Math.min(widestCard, feedWidth - 2 * gap);
}

const rows = new WeakMap<Post, TranscriptRow<FeedRecord>>();

export function feedRows(posts: readonly Post[], state: FeedState): TranscriptRow<FeedRecord>[] {
  const shown = posts.map((post) => {
    const row = rows.get(post) ?? {
      id: Post.key(post),
      record: post,
      estimate: (width: number) => estimate(post, cardWidth(width)),
    };
    rows.set(post, row);
    return row;
  });
  return state === "idle" ? shown : [...shown, { id: "end", record: state, estimate: () => 60 }];
}

function estimate(post: Post, width: number): number {
  const { text } = Post.worded(post);
  const lines = Math.min(mostLines, Math.ceil(text.length / (width / 8)));
  return headAndActions + lines * lineHeight + (pictureLayout(post, width)?.height ?? 0) + gap;
}
