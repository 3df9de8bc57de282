import { useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { Post } from "../postCard/Post.ts";
import { PostCard } from "../postCard/PostCard.tsx";
import styles from "./FeedPostCard.module.css";
import { RecentComments } from "./RecentComments.ts";

interface FeedPostCardProps {
  post: Post;
  comments: RecentComments;
  /** By their keys: the posts that the reader wanted to see whole. */
  unfolded: Set<string>;
  onOpen: (post: Post) => void;
}

/** A post in the feed, with what was said of it last. */
export function FeedPostCard({ post, comments, unfolded, onOpen }: FeedPostCardProps) {
  const recent = useSelector(comments, (model) => model.of(post));
  // Later ones take the place of these: nothing moves while somebody reads.
  const [shownComments] = useState(() => RecentComments.shownOf(post));
  return (
    <PostCard
      className={styles.card}
      post={post}
      shownComments={shownComments}
      comments={recent}
      isWhole={unfolded.has(Post.key(post))}
      onUnfold={(whole) => unfolded.add(Post.key(whole))}
      onOpen={onOpen}
    />
  );
}
