import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";

type Plan = Pick<td.supergroup, "id" | "status" | "member_count"> & Partial<td.supergroup>;

export function newSupergroup(plan: Plan): td.supergroup {
  const group = make<td.supergroup>({ ...plan, "@type": "supergroup" });
  return { ...group, join_to_send_messages: !canStayOut(group) };
}

/** Others may only comment on a channel's posts, in its discussion group. */
export const canStayOut = ({ is_channel, has_linked_chat }: td.supergroup): boolean =>
  has_linked_chat && !is_channel;
