/*
 * Pins down which foot a chat gets, by changing a few fields of an ordinary member and comparing
 * the resulting word.
 */
import { expect, it } from "vitest";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { composerAreaKind } from "./composerAreaKind.ts";

/**
 * Gives "input" as it stands, so each case names only what makes it different.
 */
const member = {
  editing: undefined,
  isBot: false,
  isInitialLoadDone: true,
  messages: [],
  botStartSent: false,
  startParameter: undefined,
  canSendMessages: true,
  isMember: true,
  canJoin: false,
  isChannel: false,
};
/**
 * Empty, since it only has to be present, as history or as the message being edited.
 */
const message = {} as ChatMessage;

// Some cases differ in one field to show what decides: `startParameter` brings the start button
// back despite history, and `isMember` separates a channel's reader from somebody banned. An empty
// list before the first load doesn't count as a bot never spoken to.
it.each([
  ["a member who may write", {}, "input"],
  ["a bot that was never spoken to", { isBot: true }, "botStart"],
  ["a bot whose history isn't there yet", { isBot: true, isInitialLoadDone: false }, "input"],
  ["a bot that was started", { isBot: true, botStartSent: true }, "input"],
  ["a bot with history", { isBot: true, messages: [message] }, "input"],
  ["a bot to which a link leads", { isBot: true, messages: [message], startParameter: "stop5" }, "botStart"],
  ["a visitor", { canSendMessages: false, isMember: false, canJoin: true, isChannel: true }, "join"],
  ["a channel's reader", { canSendMessages: false, isChannel: true }, "mute"],
  ["somebody muted", { canSendMessages: false }, "notice"],
  ["somebody banned from a channel", { canSendMessages: false, isMember: false, isChannel: true }, "notice"],
  ["an edit that was begun before", { canSendMessages: false, editing: message }, "input"],
])("the foot of the chat for %s", (_who, rights, kind) => {
  expect(composerAreaKind({ ...member, ...rights })).toBe(kind);
});
