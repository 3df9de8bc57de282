/*
 * Makes a tab for each unpaid reaction of a message and opens the respondents sheet at the pressed
 * one; the chat model loads the people behind a tab when it asks.
 */
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import styles from "./showRespondents.module.css";
import { showRespondents } from "./showRespondents.tsx";

/**
 * The prefix keeps the two kinds apart: an emoji 👍 gives "emoji:👍", a custom id of 7 gives
 * "custom:7". Comparing keys finds the pressed reaction even if it is another object than the one
 * in the message.
 */
const keyOf = ({ customEmojiId, emoji = "" }: MessageReaction) =>
  customEmojiId === 0n ? `emoji:${emoji}` : `custom:${customEmojiId}`;

/** Shows who gave each reaction of a message, beginning with the one that was pressed. */
export async function showReactionUsers(
  model: ChatViewModel,
  message: ChatMessage,
  pressed: MessageReaction,
): Promise<void> {
  // Telegram doesn't tell who gave Stars.
  const reactions = message.reactions.filter(({ isPaid }) => !isPaid);
  if (reactions.length === 0) return;
  const responses = reactions.map((reaction) => ({
    key: keyOf(reaction),
    label: (
      <>
        {reaction.customEmojiId === 0n ? (
          <span>{reaction.emoji}</span>
        ) : (
          <CustomEmojiInText className={styles.custom} id={reaction.customEmojiId} emoji={reaction.emoji} />
        )}
        {reaction.count}
      </>
    ),
    load: () => model.reactionUsers(message, reaction),
  }));
  // If the pressed reaction was filtered out, its key may match no tab, and the sheet then begins
  // with the first.
  await showRespondents(AppStrings.t("reactionUsersTitle"), responses, keyOf(pressed));
}
