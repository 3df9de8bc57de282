import { expect, it } from "vitest";
import type { People } from "../../../people/People.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { PostingRights } from "./PostingRights.ts";

const all = { can_send_voice_notes: true, can_send_other_messages: true, can_send_polls: true };
const noVoice = { ...all, can_send_voice_notes: false };

it.each([
  ["a member", { "@type": "chatMemberStatusMember" }, noVoice, [false, true]],
  ["an administrator", { "@type": "chatMemberStatusAdministrator" }, noVoice, [true, true]],
  [
    "somebody restricted",
    { "@type": "chatMemberStatusRestricted", permissions: { ...all, can_send_other_messages: false } },
    noVoice,
    [false, false],
  ],
])("a group without voice notes offers %s what is left", async (_, status, permissions, expected) => {
  const rights = new PostingRights(
    { chatId: 1 } as ConversationState,
    { ask: async () => ({ permissions }) } as unknown as TdAccount,
    { group: () => ({ status }) } as unknown as People,
  );
  expect([await rights.allow("voiceNote"), await rights.allow("sticker")]).toEqual(expected);
});
