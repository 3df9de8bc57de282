/*
 * Draws one row of a picker, with title and subtitle taken from the PickerEntry helpers, so that
 * chats and people look alike.
 */
import { ChatAvatar } from "../../components/pictures/ChatAvatar.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { PictureRow } from "../../components/rows/PictureRow.tsx";
import { RowTexts } from "../../components/rows/RowTexts.tsx";
import { PickerEntry } from "./PickerEntry.ts";

/** A chat or person to choose. */
export function PickerRow({ entry, onTap }: { entry: PickerEntry; onTap: () => void }) {
  // Just one of the two is set, so testing chat also proves to TypeScript that contact is there in
  // the other branch.
  const { chat, contact } = entry;
  return (
    <PictureRow onTap={onTap}>
      {chat ? (
        <ChatAvatar chat={chat} size={44} />
      ) : (
        <PhotoAvatar title={contact.name} photo={contact.photo} size={44} />
      )}
      <RowTexts
        title={PickerEntry.title(entry)}
        chatId={chat?.chatId}
        subtitle={PickerEntry.subtitle(entry)}
        isStrong={chat?.isSavedMessages}
      />
    </PictureRow>
  );
}
