import { expect, test } from "vitest";
import { isJoinedGroupOrChannelChat } from "./isJoinedGroupOrChannelChat.ts";
import { startTestClient } from "./testing/startTestClient.ts";

const group = { "@type": "chatTypeBasicGroup", basic_group_id: 3 };
const channel = { "@type": "chatTypeSupergroup", supergroup_id: 4 };

test.each([
  [group, { "@type": "chatMemberStatusMember" }, true],
  [group, { "@type": "chatMemberStatusBanned" }, false],
  [channel, { "@type": "chatMemberStatusLeft" }, false],
  [channel, { "@type": "chatMemberStatusRestricted", is_member: true }, true],
  [channel, { "@type": "chatMemberStatusRestricted" }, false],
  [{ "@type": "chatTypePrivate", user_id: 5 }, undefined, true],
  [channel, undefined, true],
])("%o with %o: %s", async (type, status, expected) => {
  const { client, library } = await startTestClient();
  library.answer("getChat", { "@type": "chat", type });
  if (status) {
    library
      .answer("getBasicGroup", { "@type": "basicGroup", status })
      .answer("getSupergroup", { "@type": "supergroup", status });
  }
  await expect(isJoinedGroupOrChannelChat(9, { client })).resolves.toBe(expected);
});
