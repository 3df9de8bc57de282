/*
 * Draws one member of a group or channel as a row with a picture, a name beside a role tag, and a
 * line of details below. The props bring the membership itself, while the person, the name and the
 * theme's choice about titles come from hooks, looked up by the member's id. The row removes
 * nobody on its own: it hands the wish to `onRemove`, and the caller says through `isLeaving` that
 * the row is busy.
 */
import { classNames } from "../../base/classNames.ts";
import { RoleTag } from "../../components/labels/RoleTag.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { usePressGestures } from "../../components/pressable/usePressGestures.ts";
import { dotted } from "../../l10n/dotted.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople, usePerson } from "../../people/usePeople.ts";
import { TDParse } from "../../records/TDParse.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import type { GroupMember } from "./GroupMember.ts";
import styles from "./MemberRow.module.css";

interface MemberRowProps {
  member: GroupMember;
  isChannel: boolean;
  isLeaving: boolean;
  onRemove: () => void;
}

export function MemberRow({ member, isChannel, isLeaving, onRemove }: MemberRowProps) {
  const { userId, role, title } = member;
  const person = usePerson(userId);
  // Looked up by id and not through `person`, which may be undefined; what is read from `person`
  // further down allows for that.
  const name = usePeople(userId, (people) => people.nameOf(userId));
  const showsTitles = useTheme((theme) => theme.showMemberTags);
  useL10n();
  const status = person && TDParse.userStatus(person.user);
  // Two members may have the same name.
  const details = dotted(status, person?.username && `@${person.username}`);
  // Both gestures lead to the same callback without a question in between, so asking for
  // confirmation is up to the caller.
  const press = usePressGestures({ onSecondaryTap: onRemove, onLongPress: onRemove });
  return (
    <div className={styles.row} aria-busy={isLeaving} {...press}>
      <PhotoAvatar title={name} photo={person?.photo} size={44} isOnline={person?.isOnline} />
      <span className={classNames(text.lines, styles.texts)}>
        <span className={styles.first}>
          <span dir="auto" className={classNames(text.oneLine, text.bodyLarge)}>
            {name}
          </span>
          <RoleTag memberRole={role} label={showsTitles ? title : undefined} isChannel={isChannel} />
        </span>
        {details && (
          <span dir="auto" className={classNames(text.oneLine, text.footnote, styles.status)}>
            {details}
          </span>
        )}
      </span>
    </div>
  );
}
