import { classNames } from "../../base/classNames.ts";
import { ChatAvatar } from "../../components/pictures/ChatAvatar.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import text from "../../theme/text.module.css";
import { PickerEntry } from "./PickerEntry.ts";
import styles from "./PickerRow.module.css";

/** A chat or person to choose. */
export function PickerRow({ entry, onTap }: { entry: PickerEntry; onTap: () => void }) {
  const { chat, contact } = entry;
  const subtitle = PickerEntry.subtitle(entry);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the list around it takes the keyboard
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div className={styles.row} onClick={onTap}>
      {chat ? (
        <ChatAvatar chat={chat} size={44} />
      ) : (
        <PhotoAvatar title={contact.name} photo={contact.photo} size={44} />
      )}
      <span className={classNames(text.lines, styles.texts)}>
        <span
          dir="auto"
          className={classNames(
            styles.line,
            text.oneLine,
            text.bodyLarge,
            chat?.isSavedMessages && styles.strong,
          )}
        >
          {PickerEntry.title(entry)}
        </span>
        {subtitle && (
          <span dir="auto" className={classNames(styles.line, text.oneLine, styles.subtitle, text.footnote)}>
            {subtitle}
          </span>
        )}
      </span>
    </div>
  );
}
