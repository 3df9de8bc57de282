/*
 * Draws one log entry as a card with the actor's photo, the sentence that eventSentence makes of
 * the event, and its time. The sentence comes in parts, and names among them go into bdi, so that
 * a name written right to left doesn't reorder the words around it.
 */
import type { chatEvent } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { FrostedCard } from "../../components/frosted/FrostedCard.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";
import { senderId } from "../../records/senderId.ts";
import text from "../../theme/text.module.css";
import { eventSentence } from "./eventSentence.ts";
import styles from "./GroupManagementLogView.module.css";

export function EventRow({ event }: { event: chatEvent }) {
  // The result is dropped: eventSentence and DateText are given no language here, so this hook is
  // the row's own tie to it.
  useL10n();
  const { people } = useAccount();
  const actorId = senderId(event.member_id);
  // May be missing, in which case the avatar gets no photo, while its title still comes from
  // nameOf.
  const actor = usePeople(actorId, () => people.party(actorId));
  return (
    <div className={styles.row}>
      <FrostedCard className={styles.card}>
        <PhotoAvatar title={people.nameOf(actorId)} photo={actor?.photo} size={40} />
        <p className={classNames(text.body, styles.sentence)}>
          {eventSentence(event, people).map(({ text, isName }, index) =>
            isName ? <bdi key={index}>{text}</bdi> : text,
          )}
        </p>
        <time className={classNames(text.caption, styles.time)}>{DateText.listLabel(event.date)}</time>
      </FrostedCard>
    </div>
  );
}
