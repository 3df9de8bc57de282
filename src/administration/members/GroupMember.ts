import type { chatMember } from "../../../protocol/generated/td.ts";
import type { People } from "../../people/People.ts";
import { roleOf } from "../../people/roleOf.ts";
import type { MemberRole } from "../../records/MemberRole.ts";

export interface GroupMember {
  readonly userId: number;
  readonly role: MemberRole;
  /** What the group calls them; may be empty. */
  readonly title: string;
  /** An administrator whom the user may not demote. */
  readonly isShielded: boolean;
  /** Who brought them in; 0 when nobody did. */
  readonly inviterId: number;
}

/** Members that are users. Chats can only have left or be banned. */
export function parseMembers(members: readonly chatMember[]): readonly GroupMember[] {
  return members.flatMap(({ member_id, status, tag, inviter_user_id: inviterId }) => {
    if (member_id["@type"] !== "messageSenderUser") return [];
    const isShielded = status["@type"] === "chatMemberStatusAdministrator" && !status.can_be_edited;
    return { userId: member_id.user_id, role: roleOf(status), title: tag.trim(), isShielded, inviterId };
  });
}

const ranks: Record<MemberRole, number> = { owner: 0, admin: 1, member: 2 };

/** By role, and then by name as readers of the language expect it. */
export function sortMembers(
  members: readonly GroupMember[],
  people: Pick<People, "nameOf">,
  language: string,
): readonly GroupMember[] {
  const { compare } = new Intl.Collator(language);
  return members
    .map((member) => ({ member, name: people.nameOf(member.userId) }))
    .sort((a, b) => ranks[a.member.role] - ranks[b.member.role] || compare(a.name, b.name))
    .map(({ member }) => member);
}
