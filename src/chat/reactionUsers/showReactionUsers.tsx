import { useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import text from "../../theme/text.module.css";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import type { MessageReactionUser } from "../model/records/MessageReactionUser.ts";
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

function ReactionUsers({ model, message, pressed }: ReactionUsersProps) {
  const { l10n } = useL10n();
  // Telegram doesn't tell who gave Stars.
  const reactions = message.reactions.filter(({ isPaid }) => !isPaid);
  const [selected, setSelected] = useState(
    () => reactions.find((one) => keyOf(one) === keyOf(pressed)) ?? reactions[0]!,
  );
  /** Each is asked for once while the sheet is open. */
  const asked = useRef(new Map<string, Promise<readonly MessageReactionUser[]>>());
  const load = (reaction: MessageReaction) => {
    const key = keyOf(reaction);
    const users = asked.current.get(key) ?? model.reactionUsers(message, reaction);
    asked.current.set(key, users);
    users.catch(() => asked.current.delete(key));
    return users;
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
            onTap={() => setSelected(reaction)}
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
      <Users key={keyOf(selected)} load={() => load(selected)} />
    </div>
  );
}

function Users({ load }: { load: () => Promise<readonly MessageReactionUser[]> }) {
  const { l10n } = useL10n();
  const { value: users = [], isLoading, hasFailed, error, reload } = useLoaded(load);
  if (hasFailed && !isLoading) return <LoadFailure error={error} onRetry={() => void reload()} />;
  if (users.length === 0)
    return (
      <p className={classNames(text.body, styles.note)}>
        {l10n(isLoading ? "contactsLoading" : "sharedMediaEmpty")}
      </p>
    );
  return (
    <ul className={styles.list}>
      {users.map(({ name, photo, date }, index) => (
        <li key={index} className={styles.row}>
          <PhotoAvatar title={name} photo={photo} size={44} />
          <span dir="auto" className={classNames(text.title, text.oneLine, styles.name)}>
            {name}
          </span>
          <time className={text.caption}>{DateText.listLabel(date)}</time>
        </li>
      ))}
    </ul>
  );
}
