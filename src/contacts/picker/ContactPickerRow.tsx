import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { usePerson } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import styles from "./ContactPickerView.module.css";

interface ContactPickerRowProps {
  userId: number;
  isChosen: boolean;
  onTap: () => void;
}

export function ContactPickerRow({ userId, isChosen, onTap }: ContactPickerRowProps) {
  const person = usePerson(userId);
  const name = person?.name ?? "";
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the list around it takes the keyboard
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div className={styles.row} onClick={onTap}>
      <AppIcon
        icon={isChosen ? "checkCircleSolid" : "emptyCircle"}
        size={24}
        color={isChosen ? "var(--brand)" : "var(--color-tertiary-label)"}
      />
      <PhotoAvatar title={name} photo={person?.photo} size={44} />
      <span dir="auto" className={classNames(text.oneLine, text.bodyLarge, styles.name)}>
        {name}
      </span>
    </div>
  );
}
