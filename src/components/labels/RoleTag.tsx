/*
 * Draws a small coloured tag for a role. The role picks the fill and the fallback text from two
 * tables, which must both cover every MemberRole or the types don't check.
 */
import { classNames } from "../../base/classNames.ts";
import { groupText } from "../../l10n/groupText.ts";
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

/**
 * Worked out once when the module loads, not for each tag.
 */
const fills = {
  owner: fillUnderWhite("#ffb300"),
  admin: fillUnderWhite("#16b0a0"),
  member: fillUnderWhite("#9b7be8"),
} as const satisfies Record<MemberRole, string>;

interface RoleTagProps {
  memberRole: MemberRole;
  /**
   * Replaces the role's word but not its colour; an empty one counts as absent.
   */
  label?: string;
  isChannel?: boolean;
}

/** What somebody is in a group or channel, or the title that the group gave them. */
export function RoleTag({ memberRole, label, isChannel = false }: RoleTagProps) {
  const { l10n } = useL10n();
  // Only the owner's key goes through groupText with isChannel; admins and members read the same
  // in groups and channels.
  const key = labelKeys[memberRole];
  return (
    <span className={classNames(text.tiny, styles.tag)} style={{ background: fills[memberRole] }}>
      {label || l10n(key === "commonUiGroupOwner" ? groupText(key, isChannel) : key)}
    </span>
  );
}
