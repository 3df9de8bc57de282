import { classNames } from "../../base/classNames.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { CustomEmojiInText } from "../../stickers/emoji/CustomEmojiInText.tsx";
import text from "../../theme/text.module.css";
import styles from "./LikesLine.module.css";

const mostKinds = 3;

/** With what readers reacted, and who or how many they are. */
export function LikesLine({ reactions, children }: Pick<ChatMessage, "reactions"> & { children: string }) {
  return (
    <div className={classNames(text.footnote, styles.line)}>
      <span className={styles.kinds} aria-hidden>
        {reactions
          .slice(0, mostKinds)
          .map(({ emoji, customEmojiId }) =>
            customEmojiId === 0n ? (
              <span key={emoji}>{emoji}</span>
            ) : (
              <CustomEmojiInText
                key={`${customEmojiId}`}
                className={styles.custom}
                id={customEmojiId}
                emoji={emoji}
              />
            ),
          )}
      </span>
      <span dir="auto" className={text.oneLine}>
        {children}
      </span>
    </div>
  );
}
