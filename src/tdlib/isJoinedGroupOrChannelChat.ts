import { TdClient } from "./TdClient.ts";
import { TdJson } from "./TdJson.ts";
import type { TdObject } from "./TdObject.ts";

/**
 * Whether the user belongs to the group or channel. What can't be established counts as joined, so
 * that a chat is left out only when TDLib says plainly that the user is no member.
 */
export async function isJoinedGroupOrChannelChat(
  chatId: number,
  { chat, client = TdClient.shared }: { chat?: TdObject; client?: TdClient } = {},
): Promise<boolean> {
  try {
    const known = chat ?? (await client.query({ "@type": "getChat", chat_id: chatId }));
    const type = TdJson.obj(known, "type") ?? {};
    const basicGroupId = TdJson.integer(type, "basic_group_id");
    const supergroupId = TdJson.integer(type, "supergroup_id");
    if (type["@type"] === "chatTypeBasicGroup" && basicGroupId !== undefined) {
      const group = await client.query({ "@type": "getBasicGroup", basic_group_id: basicGroupId });
      return isJoinedMemberStatus(TdJson.obj(group, "status"));
    }
    if (type["@type"] === "chatTypeSupergroup" && supergroupId !== undefined) {
      const group = await client.query({ "@type": "getSupergroup", supergroup_id: supergroupId });
      return isJoinedMemberStatus(TdJson.obj(group, "status"));
    }
    return true;
  } catch {
    return true;
  }
}

export function isJoinedMemberStatus(status: TdObject | null | undefined): boolean {
  switch (status?.["@type"]) {
    case "chatMemberStatusRestricted":
      return TdJson.boolean(status, "is_member") ?? false;
    case "chatMemberStatusLeft":
    case "chatMemberStatusBanned":
      return false;
    default:
      return true;
  }
}
