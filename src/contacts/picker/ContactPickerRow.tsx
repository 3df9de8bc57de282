import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { PictureRow } from "../../components/rows/PictureRow.tsx";
import { RowTexts } from "../../components/rows/RowTexts.tsx";
import { usePerson } from "../../people/usePeople.ts";

interface ContactPickerRowProps {
  userId: number;
  isChosen: boolean;
  onTap: () => void;
}

export function ContactPickerRow({ userId, isChosen, onTap }: ContactPickerRowProps) {
  const person = usePerson(userId);
  const name = person?.name ?? "";
  return (
    <PictureRow onTap={onTap}>
      <AppIcon
        icon={isChosen ? "checkCircleSolid" : "emptyCircle"}
        size={24}
        color={isChosen ? "var(--brand)" : "var(--color-tertiary-label)"}
      />
      <PhotoAvatar title={name} photo={person?.photo} size={44} />
      <RowTexts title={name} />
    </PictureRow>
  );
}
