import { useEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { turnPages } from "../../chat/transcript/turnPages.ts";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import page from "../../theme/page.module.css";
import styles from "./ChannelPostDetailView.module.css";
import { OpenPost } from "./OpenPost.ts";
import { PostWithComments } from "./PostWithComments.tsx";

/** A channel's post with everything that was said of it. */
export function ChannelPostDetailView(props: Pages["channelPost"]["input"]) {
  const { showsBack = true, ...post } = props;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field within
    <div className={page.page} onKeyDown={turnPages}>
      <NavHeader title="momentsDetails" showBack={showsBack} />
      <Content key={`${post.chatId}:${post.messageId}`} {...post} />
    </div>
  );
}

function Content({ chatId, messageId }: { chatId: number; messageId: number }) {
  const { td } = useAccount();
  const { ghostMode } = useModels();
  const [model] = useState(() => new OpenPost(td, chatId, messageId, ghostMode));
  useEffect(() => {
    const connection = model.open();
    return () => connection.dispose();
  }, [model]);
  const state = useSelector(model, () => model.state);
  const post = useSelector(model, () => model.post);
  if (state === "failed") return <LoadFailure error={model.error} onRetry={() => void model.load()} />;
  if (state === "loaded" && post) return <PostWithComments post={post} />;
  return (
    <div className={styles.middle}>
      {state === "deleted" ? <EmptyState icon="trash" title="messageReplyDeleted" /> : <LoadingNote />}
    </div>
  );
}
