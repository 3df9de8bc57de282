import { expect, test } from "vitest";
import type { ChatMemberStatus } from "../../protocol/generated/td.ts";
import { ownRights } from "./ownRights.ts";

test("an administrator may do whatever all members may", () => {
  const status = { "@type": "chatMemberStatusAdministrator", rights: {} } as ChatMemberStatus;
  const allMembersMay = { can_change_info: true, can_invite_users: true };
  expect(ownRights(status, allMembersMay)).toMatchObject({ canChangeInfo: true, canInviteUsers: true });
  expect(ownRights(status)).not.toMatchObject({ canInviteUsers: true });
});
