import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageRights } from "../../../tdlib/messageRights.ts";
import { planDeletion } from "./planDeletion.ts";

const both = { can_be_deleted_for_all_users: true, can_be_deleted_only_for_self: true };
const self = { ...both, can_be_deleted_for_all_users: false };
const everyone = { ...both, can_be_deleted_only_for_self: false };
const none = { ...self, can_be_deleted_only_for_self: false };

it.each<[string, Partial<MessageRights>[], number[], string | undefined]>([
  ["one's own in a small group", [both, both], [1, 2], "choice"],
  ["those of others there as well", [both, self], [1, 2], "self"],
  ["one's own in a large group, but not those of others", [everyone, none], [1], "everyone"],
  ["nothing without a right", [none], [], undefined],
  ["what was never sent, whatever else is chosen", [everyone, none, none], [1, 3], "everyone"],
])("deletes %s", async (_, rights, messageIds, audience) => {
  const vm = {
    isSavedMessages: false,
    message: (id: number) => ChatMessage.create({ id, isFailed: id === 3 }),
    rightsOn: async () => rights as MessageRights[],
  };
  const ids = rights.map((_right, index) => index + 1);
  expect(await planDeletion(vm, ids)).toEqual({ messageIds, audience });
});
