import { expect, it } from "vitest";
import type { ForumTopics } from "../../../channels/topics/ForumTopics.ts";
import type { People } from "../../../people/People.ts";
import { type ConversationState, ReadableConversation } from "../state/ConversationState.ts";
import type { Writing } from "../writing/Writing.ts";
import { applyRights } from "./applyRights.ts";
import { PostingRights, postedKinds } from "./PostingRights.ts";

const onlyPhotos = { can_send_photos: true };
const member = { "@type": "chatMemberStatusMember" };
const restricted = {
  "@type": "chatMemberStatusRestricted",
  is_member: true,
  permissions: { can_send_photos: true, can_send_polls: true },
};
const everything = postedKinds.join(" ");

function conversationIn(group: object, permissions?: object): ConversationState {
  const state = new ReadableConversation(1, {} as Writing) as ConversationState;
  const people = { group: () => group, permissions: () => permissions };
  applyRights(state, people as unknown as People, undefined);
  return state;
}

it.each([
  ["a member where photos alone may be sent", member, onlyPhotos, "photo", ""],
  ["a member where nothing may be sent", member, {}, "", "All members are muted"],
  ["an administrator there", { "@type": "chatMemberStatusAdministrator", rights: {} }, {}, everything, ""],
  ["somebody restricted, who may no more than others", restricted, onlyPhotos, "photo", ""],
  [
    "somebody restricted, of whom nothing is taken",
    restricted,
    { can_send_basic_messages: true },
    "",
    "You are muted",
  ],
])("offers to %s what is taken", (_, status, permissions, kinds, notice) => {
  const state = conversationIn({ "@type": "supergroup", status }, permissions);
  const rights = new PostingRights(state, {} as People, {} as ForumTopics);
  expect(postedKinds.filter((kind) => rights.allow(kind)).join(" ")).toBe(kinds);
  expect(state.composerNotice).toBe(notice);
});

it.each([true, false])(
  "lets an administrator of a channel write only with the right to post: %s",
  (mayPost) => {
    const status = { "@type": "chatMemberStatusAdministrator", rights: { can_post_messages: mayPost } };
    const state = conversationIn({ "@type": "supergroup", is_channel: true, status });
    expect(state.canSendMessages).toBe(mayPost);
    expect(state.composerNotice).toBe(mayPost ? "" : "Only admins can post");
  },
);
