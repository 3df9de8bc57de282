import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { PagedRows } from "../../components/rows/PagedRows.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useDateText } from "../../l10n/useDateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import text from "../../theme/text.module.css";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import type { MessageReactionUser } from "../model/records/MessageReactionUser.ts";
import { ReactionUserPages } from "./ReactionUserPages.ts";
import styles from "./showReactionUsers.module.css";

const keyOf = ({ customEmojiId, emoji = "" }: MessageReaction) =>
  customEmojiId === 0n ? `emoji:${emoji}` : `custom:${customEmojiId}`;

/** Shows who gave each reaction of a message, beginning with the one that was pressed. */
export async function showReactionUsers(
  model: ChatViewModel,
  message: ChatMessage,
  pressed: MessageReaction,
): Promise<void> {
  if (message.reactions.length === 0) return;
  const label = AppStrings.t("reactionUsersTitle");
  await showAdaptiveSheet(() => <ReactionUsers model={model} message={message} pressed={pressed} />, {
    isTall: true,
    label,
  });
}

interface ReactionUsersProps {
  model: ChatViewModel;
  message: ChatMessage;
  pressed: MessageReaction;
}

function ReactionUsers({ model, message: given, pressed }: ReactionUsersProps) {
  const { l10n } = useL10n();
  const message = useSelector(model, () => model.message(given.id)) ?? given;
  // Telegram doesn't tell who gave Stars.
  const reactions = message.reactions.filter(({ isPaid }) => !isPaid);
  const [selectedKey, select] = useState(keyOf(pressed));
  const selected = reactions.find((one) => keyOf(one) === selectedKey) ?? reactions[0];
  /** Each is asked for once while the sheet is open. */
  const [lists] = useState(() => new Map<string, ReactionUserPages>());
  useEffect(
    () => () => {
      for (const list of lists.values()) list.dispose();
      lists.clear();
    },
    [lists],
  );
  const listOf = (reaction: MessageReaction) => {
    const key = keyOf(reaction);
    const list = lists.get(key) ?? new ReactionUserPages(model, message, reaction);
    lists.set(key, list);
    return list;
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <Choices role="tablist" aria-label={l10n("reactionUsersTitle")} className={styles.tabs}>
        {reactions.map((reaction) => (
          <Pressable
            key={keyOf(reaction)}
            role="tab"
            aria-selected={reaction === selected}
            className={classNames(text.body, styles.tab)}
            onTap={() => select(keyOf(reaction))}
          >
            {reaction.customEmojiId === 0n ? (
              <span>{reaction.emoji}</span>
            ) : (
              <CustomEmojiInText
                className={styles.custom}
                id={reaction.customEmojiId}
                emoji={reaction.emoji}
              />
            )}
            {reaction.count}
          </Pressable>
        ))}
      </Choices>
      {selected && (
        <PagedRows
          key={keyOf(selected)}
          list={listOf(selected)}
          label={l10n("reactionUsersTitle")}
          rowHeight={60}
          keyOf={({ id }) => id}
          empty={<EmptyState icon="people" title="sharedMediaEmpty" compact />}
          className={styles.list}
        >
          {(user) => <ReactionUser user={user} />}
        </PagedRows>
      )}
    </div>
  );
}

function ReactionUser({ user }: { user: MessageReactionUser }) {
  const { listLabel } = useDateText();
  const { name, photo } = usePeople(user.id, (people) => people.party(user.id)) ?? user;
  return (
    <div className={styles.row}>
      <PhotoAvatar title={name} photo={photo} size={44} />
      <span dir="auto" className={classNames(text.title, text.oneLine, styles.name)}>
        {name}
      </span>
      <time className={text.caption}>{listLabel(user.date)}</time>
    </div>
  );
}
