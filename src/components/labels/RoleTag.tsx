import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { MemberRole } from "../../records/MemberRole.ts";
import { fillUnderWhite } from "../../theme/colors/fillUnderWhite.ts";
import text from "../../theme/text.module.css";
import styles from "./RoleTag.module.css";

const labelKeys = {
  owner: "commonUiGroupOwner",
  admin: "groupManagementLogAdmin",
  member: "commonUiGroupMember",
} as const satisfies Record<MemberRole, string>;

const fills = {
  owner: fillUnderWhite("#ffb300"),
  admin: fillUnderWhite("#16b0a0"),
  member: fillUnderWhite("#9b7be8"),
} as const satisfies Record<MemberRole, string>;

/** What somebody is in a group, or the title that the group gave them. */
export function RoleTag({ memberRole, label }: { memberRole: MemberRole; label?: string }) {
  const { l10n } = useL10n();
  return (
    <span className={classNames(text.tiny, styles.tag)} style={{ background: fills[memberRole] }}>
      {label || l10n(labelKeys[memberRole])}
    </span>
  );
}
