/*
 * Builds the line above an incoming group message from the sender's role tag, name and emoji
 * status. Theme settings switch titles, colours and statuses separately, and clean mode takes away
 * the tag alone.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { RoleTag } from "../../../components/labels/RoleTag.tsx";
import { useModels } from "../../../models/useModels.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import { nameColor } from "../../../theme/colors/nameColor.ts";
import text from "../../../theme/text.module.css";
import { useTheme } from "../../../theme/useTheme.ts";
import styles from "./SenderLine.module.css";

/** Who wrote a message in a group, and as what. */
export function SenderLine({ message }: { message: ChatMessage }) {
  const { showTitles, showColors, showStatus } = useTheme((theme) => ({
    showTitles: theme.showMemberTags,
    showColors: theme.showChatPremiumNameColors,
    showStatus: theme.showChatPremiumEmojiStatus,
  }));
  const { cleanMode } = useModels();
  const isQuiet = useSelector(cleanMode, ({ enabled }) => enabled);
  const { senderRole, senderIsPremium, senderEmojiStatusId } = message;
  // A title of spaces trims to an empty string and counts as none.
  const title = showTitles ? message.senderTitle?.trim() : undefined;
  // A plain member gets a tag only with a title, other roles also without one. An undefined role
  // passes this test too, which is why the markup checks `senderRole` again.
  const hasTag = !isQuiet && (title || senderRole !== "member");
  // Undefined leaves the colour to the style sheet.
  const color = showColors && senderIsPremium ? nameColor(message.senderAccentColorId) : undefined;
  return (
    <div className={styles.line} style={{ color, fontWeight: senderIsPremium ? 600 : undefined }}>
      {senderRole && hasTag && <RoleTag memberRole={senderRole} label={title} />}
      <span dir="auto" className={text.oneLine}>
        {message.senderName}
      </span>
      {showStatus && senderIsPremium && senderEmojiStatusId !== 0n && (
        <CustomEmojiInText className={styles.status} id={senderEmojiStatusId} />
      )}
    </div>
  );
}
