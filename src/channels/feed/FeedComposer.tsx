/*
 * Shows a bar that leads to writing a post, a join button or a notice, depending on what the
 * chat's model allows. A tap on the field or the schedule button starts write, which settles the
 * topic, opens the post editor on that topic's own model and then brings the feed to its newest
 * post. The feed of all topics has no topicId, so there the user chooses one first.
 */
import { useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { chooseTopic } from "../../chat/chooseTopic.tsx";
import { composerAreaKind } from "../../chat/composer/area/composerAreaKind.ts";
import { JoinButton } from "../../chat/composer/area/JoinButton.tsx";
import { SenderChooser } from "../../chat/composer/bar/SenderChooser.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedFloatingBar } from "../../components/frosted/FrostedFloatingBar.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useMe } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import { composePost } from "./compose.ts";
import styles from "./FeedComposer.module.css";
import type { ForumFeeds } from "./ForumFeeds.ts";
import type { TopicFeed } from "./TopicFeed.ts";

/** The way to a new post, or why there is none. */
export function FeedComposer({ feeds, feed }: { feeds: ForumFeeds; feed: TopicFeed }) {
  const { l10n } = useL10n();
  const { model } = feed;
  const navigator = useNavigator();
  const me = useMe();
  const kind = useSelector(model, composerAreaKind);
  const notice = useSelector(model, (chat) => chat.composerNotice);
  const canChooseSender = useSelector(model.identities, ({ canChoose }) => canChoose);
  const canSchedule = useSelector(model, (chat) => chat.canSchedule);
  // The feed of all topics belongs to no single topic, so it shows the placeholder instead of a
  // draft.
  const draft = useSelector(model.post, ({ message }) =>
    feed.topicId === undefined ? "" : message.text.trim(),
  );
  // A ref changes at once, without waiting for a render, so a second tap cannot start another
  // round while the first is choosing or writing.
  const isBusy = useRef(false);
  // In the feed of all topics, choosing topic 7 leads to feedOf(7), whose model takes the post; an
  // undefined choice ends it. The feed may be disposed during either wait, hence the check after
  // each. A scheduled post does not move the feed, since it is not among the posts yet.
  const write = async (isForLater: boolean) => {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      const topicId = feed.topicId ?? (await chooseTopic(model.chatId));
      if (topicId === undefined || feed.isDisposed) return;
      const isSent = await composePost(feeds.feedOf(topicId).model, navigator, { isForLater });
      if (isSent && !isForLater && !feed.isDisposed) void feed.returnToNewest();
    } finally {
      // Runs after a cancelled choice or an error too; otherwise the composer would ignore taps
      // from then on.
      isBusy.current = false;
    }
  };
  // The early returns must stay below all hooks, since React needs the same hooks in the same
  // order on each render.
  if (kind === "join") {
    return (
      <div className={styles.notice}>
        <JoinButton vm={model} />
      </div>
    );
  }
  // An empty notice also falls back to the general text, which ?? would not do.
  if (kind !== "input")
    return (
      <div className={`${text.callout} ${styles.notice}`}>{l10n(notice || "chatCannotSendMessages")}</div>
    );
  // The user's own picture leads to their profile and appears only when there is no other sender
  // to choose.
  return (
    <FrostedFloatingBar className={styles.bar}>
      <SenderChooser identities={model.identities} />
      {me && !canChooseSender && (
        <Pressable
          className={styles.avatar}
          label={l10n("topicChatMyProfile")}
          tooltip={l10n("topicChatMyProfile")}
          onTap={() => void navigator.push("profile", { userId: me.id, name: me.name })}
        >
          <PhotoAvatar title={me.name} photo={me.photo} size={34} />
        </Pressable>
      )}
      <Pressable className={`${text.body} ${text.oneLine} ${styles.field}`} onTap={() => void write(false)}>
        {draft || l10n("topicChatComposerPlaceholder")}
      </Pressable>
      {canSchedule && (
        <IconButton icon="scheduled" label={l10n("topicChatSelectTime")} onTap={() => void write(true)} />
      )}
    </FrostedFloatingBar>
  );
}
