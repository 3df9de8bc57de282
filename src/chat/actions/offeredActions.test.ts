import { expect, it } from "vitest";
import { missedTime } from "../../l10n/refusalText.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { type ActionCircumstances, offeredActions } from "./offeredActions.ts";

const rights = {
  can_be_copied: true,
  can_be_edited: true,
  can_be_forwarded: true,
  can_be_pinned: true,
  can_be_replied: true,
  can_be_saved: true,
};
const usual: ActionCircumstances = {
  isPinned: false,
  canEdit: false,
  canWrite: true,
  canSchedule: true,
  mustGoNow: false,
  canTranslate: false,
  source: "normal",
  rights,
};
const end = "multiSelect pinTodo readLater save";
const file = { id: 1 } as never;

it.each<[string, Partial<ChatMessage>, Partial<ActionCircumstances>, string]>([
  ["a text", { text: "Hi" }, {}, `copy selectText reply forward ${end} delete`],
  [
    "a text of one's own that is pinned",
    { text: "Hi" },
    { canEdit: true, canTranslate: true, isPinned: true },
    "copy selectText translate edit reply forward multiSelect unpinTodo readLater save delete",
  ],
  ["a call", { text: "Call", isCall: true }, { canEdit: true }, "delete"],
  [
    "a photo without a caption",
    { text: "[Image]", isPlaceholder: true, image: file },
    {},
    `reply forward ${end} saveToDevice delete`,
  ],
  [
    "a file with a preview",
    { text: "[File] a.pdf", isPlaceholder: true, image: file, document: { fileName: "a.pdf" } as never },
    {},
    `reply forward ${end} delete`,
  ],
  [
    "a sticker",
    { image: file, stickerFileId: 4, stickerSetId: 5n },
    {},
    `reply forward ${end} saveSticker viewStickerSet delete`,
  ],
  [
    "a playing video with comments",
    { video: file, image: file, lastCommentMessageId: 3 },
    { source: "video" },
    `reply replies forward playMuted ${end} delete`,
  ],
  [
    "a photo in an album with the film that was pressed",
    { text: "Here", image: file },
    { source: "video", picture: ChatMessage.create({ id: 2, video: file, image: file }) },
    `copy selectText reply forward playMuted ${end} delete`,
  ],
  [
    "a protected photo",
    { text: "Here", contentType: "messagePhoto", image: file },
    { rights: { ...rights, can_be_saved: false, can_be_copied: false, can_be_forwarded: false } },
    "reply multiSelect pinTodo delete",
  ],
  ["one that is on its way", { text: "Hi", isSending: true }, { canEdit: true }, "copy delete"],
  [
    "one that nobody takes",
    { text: "Hi", isFailed: true, failureReason: "USER_IS_BLOCKED" },
    {},
    "copy delete",
  ],
  [
    "one whose time passed",
    { text: "Hi", isFailed: true, failureReason: missedTime },
    {},
    "sendNow schedule copy delete",
  ],
  [
    "one for later, where messages cost something by now",
    { text: "Hi", isFailed: true },
    { canSchedule: false, mustGoNow: true },
    "sendNow copy delete",
  ],
  ["one that wasn't sent", { text: "Hi", isFailed: true }, { canEdit: true }, "retry copy delete"],
  ["one that wasn't sent, to the muted", { text: "Hi", isFailed: true }, { canWrite: false }, "copy delete"],
  ["a text, to the muted", { text: "Hi" }, { canWrite: false }, `copy selectText forward ${end} delete`],
])("offers for %s", (_what, message, circumstances, actions) => {
  const offered = offeredActions(ChatMessage.create({ id: 1, ...message }), { ...usual, ...circumstances });
  expect(offered.join(" ")).toBe(actions);
});
