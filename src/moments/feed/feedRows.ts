import { estimatePostHeight } from "../../chat/post/estimatePostHeight.ts";
import type { TranscriptRow } from "../../chat/transcript/TranscriptRow.ts";
import { Post } from "../postCard/Post.ts";
import type { FeedState } from "./MergedFeed.ts";

/** A post, or what stands below the last one. */
export type FeedRecord = Post | Exclude<FeedState, "idle">;

const rows = new WeakMap<Post, TranscriptRow<FeedRecord>>();

export function feedRows(posts: readonly Post[], state: FeedState): TranscriptRow<FeedRecord>[] {
  const shown = posts.map((post) => {
    const row = rows.get(post) ?? {
      id: Post.key(post),
      record: post,
      estimate: (width: number) => estimatePostHeight(post.messages, width),
    };
    rows.set(post, row);
    return row;
  });
  return state === "idle" ? shown : [...shown, { id: "end", record: state, estimate: () => 60 }];
}
