import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { usePerson } from "../../../people/usePeople.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { ContentProps } from "../ContentProps.ts";
import { CardBubble } from "./CardBubble.tsx";
import styles from "./ContactContent.module.css";

/** Somebody's name and number. Who is on Telegram can be looked at and written to. */
export function ContactContent(props: ContentProps) {
  const { name, phone, userId } = props.message.contact!;
  const { l10n } = useL10n();
  const { links } = useModels();
  const navigator = useNavigator();
  const person = usePerson(userId);
  const write = () => void links.open(navigator, `tg://user?id=${userId}`);
  const look = () => void navigator.push("profile", { userId, name });
  return (
    <CardBubble {...props} className={styles.card}>
      <Pressable className={styles.person} disabled={userId === 0} onTap={look}>
        <PhotoAvatar title={name} photo={person?.photo} size={42} />
        <span className={styles.lines}>
          <span dir="auto" className={styles.name}>
            {name}
          </span>
          <span className={styles.phone}>{TDParse.formatPhone(phone)}</span>
        </span>
      </Pressable>
      {userId !== 0 && (
        <Pressable className={styles.write} onTap={write}>
          {l10n("contactMessage")}
        </Pressable>
      )}
    </CardBubble>
  );
}
