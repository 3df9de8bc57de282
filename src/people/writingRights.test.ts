import { expect, it } from "vitest";
import type { People } from "./People.ts";
import { type WritingPlace, writingRights } from "./writingRights.ts";

const member = { "@type": "chatMemberStatusMember" };
const stranger = { "@type": "chatMemberStatusLeft" };
const restricted = (is_member: boolean) => ({
  "@type": "chatMemberStatusRestricted",
  is_member,
  permissions: { can_send_photos: true },
});
const texts = { can_send_basic_messages: true };
const supergroup = (status: object, more: object = {}) => ({
  group: { "@type": "supergroup", join_to_send_messages: true, status, ...more },
  permissions: { ...texts, can_send_photos: true },
});
const comment = { isComment: true };
const closed = { topic: { isClosed: true, isOwn: false } };

it.each<[string, object, WritingPlace, string | undefined]>([
  ["somebody", { permissions: texts }, {}, undefined],
  ["a deleted account", { user: { type: { "@type": "userTypeDeleted" } } }, {}, "refusedToDeleted"],
  ["somebody blocked", { isBlocked: true }, {}, "refusedToBlocked"],
  ["a chat that only tells", { permissions: {} }, {}, "chatCannotSendMessages"],
  ["a secret chat that waits", { secret: "secretChatStatePending" }, {}, "secretChatPending"],
  ["a secret chat that ended", { secret: "secretChatStateClosed" }, {}, "secretChatClosed"],
  ["a small group", { group: { "@type": "basicGroup", status: member }, permissions: texts }, {}, undefined],
  [
    "a small group that became a large one",
    {
      group: {
        "@type": "basicGroup",
        status: { "@type": "chatMemberStatusBanned" },
        upgraded_to_supergroup_id: 7,
      },
    },
    {},
    "tdMessageGroupUpgraded",
  ],
  ["a group that one left", supergroup(stranger), {}, "chatJoinToWrite"],
  ["a group that one was muted in before", supergroup(restricted(false)), {}, "chatJoinToWrite"],
  ["the comments of a group for members", supergroup(stranger), comment, "chatJoinToWrite"],
  ["open comments", supergroup(stranger, { join_to_send_messages: false }), comment, undefined],
  ["their group", supergroup(stranger, { join_to_send_messages: false }), {}, "chatJoinToWrite"],
  ["a group that takes photos from one", supergroup(restricted(true)), {}, undefined],
  ["a closed topic", supergroup(member), closed, "chatTopicClosed"],
  ["one's own closed topic", supergroup(member), { topic: { isClosed: true, isOwn: true } }, undefined],
])("to %s", (_, given, place, hurdle) => {
  const { group, permissions, user, isBlocked, secret } = given as Record<string, unknown>;
  const people = {
    group: () => group,
    permissions: () => permissions,
    person: () => ({ user: user ?? { type: { "@type": "userTypeRegular" } } }),
    isBlocked: () => isBlocked ?? false,
    secretChatState: () => secret && { "@type": secret },
  };
  expect(writingRights(people as unknown as People, 1, place).hurdle).toBe(hurdle);
});
