/** What a member may do in a group, highest first. */
export type MemberRole = "owner" | "admin" | "member";
