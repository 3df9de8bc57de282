/*
 * Checks the words that stand for a row of one message. Each case gives the fields that matter,
 * whether the other side has read it, and the whole label expected, so the order of the parts is
 * checked along with their wording. The fixtures above the table are shared, and cases spread them
 * into new objects instead of changing them.
 */
import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessagePoll } from "../../../records/MessagePoll.ts";
import { messageLabel } from "./messageLabel.ts";

/**
 * Date counts months from 0, so the 1 is February. The date is made in local time, and the
 * division turns milliseconds into the seconds that a message holds.
 */
const date = new Date(2001, 1, 3, 4, 5).getTime() / 1000;

const like = { emoji: "👍", customEmojiId: 0n, count: 1, isChosen: false };
const answer = { isChosen: false, isCorrect: false };
/**
 * The shares fit the poll's four votes: 3 of 4 are 75 percent, 1 of 4 is 25.
 */
const yes = { ...answer, id: 0, text: { text: "Yes", entities: [] }, voterCount: 3, percentage: 75 };
const no = { ...answer, id: 1, text: { text: "No", entities: [] }, voterCount: 1, percentage: 25 };
/**
 * Results may be seen here, yet the case that uses this poll as it is expects bare answers. Shares
 * appear in the case where an option is chosen too.
 */
const poll: MessagePoll = {
  question: { text: "Tea?", entities: [] },
  options: [yes, no],
  voterCount: 4,
  isQuiz: false,
  isAnonymous: true,
  isClosed: false,
  canSeeResults: true,
  allowsSeveral: false,
  allowsRevoting: true,
  canVote: true,
};

it.each<[Partial<ChatMessage>, boolean, string]>([
  [{ text: "Hi" }, false, "Ana, 2001/02/03 04:05, Hi"],
  [{ text: "Hi", senderName: "Ben", isEdited: true }, false, "Ben, 2001/02/03 04:05, Hi, edited"],
  [{ text: "Hi", isOutgoing: true }, false, "Me, 2001/02/03 04:05, Hi, sent"],
  [{ text: "Hi", isOutgoing: true }, true, "Me, 2001/02/03 04:05, Hi, read"],
  [{ text: "Hi", isOutgoing: true, isFailed: true }, false, "Me, 2001/02/03 04:05, Hi, not sent"],
  [
    { text: "Hi", isOutgoing: true, replyToSenderName: "Ben", reactions: [{ ...like, count: 2 }, like] },
    false,
    "Me, 2001/02/03 04:05, in reply to Ben, Hi, 👍 2, 👍 1, sent",
  ],
  [{ text: "Hi", forwardSenderName: "Ben" }, false, "Ana, 2001/02/03 04:05, Forwarded from Ben, Hi"],
  [{ text: "The lake", contentType: "messagePhoto" }, false, "Ana, 2001/02/03 04:05, [Image] The lake"],
  [{ text: "[Video]", contentType: "messageVideo" }, false, "Ana, 2001/02/03 04:05, [Video]"],
  // In a chat whose messages vanish, a text does so without being opened.
  [{ text: "Hi", secondsOpen: 10 }, false, "Ana, 2001/02/03 04:05, Hi"],
  [
    { text: "Me", contentType: "messagePhoto", isVanishing: true, secondsOpen: 10 },
    false,
    "Ana, 2001/02/03 04:05, [Image] Me, Gone 10 seconds after it is opened",
  ],
  [
    { contentType: "messageVoiceNote", voice: { duration: 9 }, isOutgoing: true, isSeenOnce: true },
    false,
    "Me, 2001/02/03 04:05, [Voice], Can be heard once, sent",
  ],
  [{ text: "Ana joined", isService: true }, false, "Ana joined"],
  [
    { text: "He did it", textEntities: [{ type: "textEntityTypeSpoiler", offset: 0, length: 2 }] },
    false,
    "Ana, 2001/02/03 04:05, ••• did it",
  ],
  [
    { contentType: "messagePoll", text: "[Poll]", poll },
    false,
    "Ana, 2001/02/03 04:05, [Poll] Tea?, Yes, No",
  ],
  [
    {
      contentType: "messagePoll",
      text: "[Poll]",
      poll: { ...poll, options: [yes, { ...no, isChosen: true }] },
    },
    false,
    "Ana, 2001/02/03 04:05, [Poll] Tea?, Yes 75%, No 25% Your answer",
  ],
])("tells of %o", (fields, isRead, label) => {
  // The fields come last, so a case could replace even the id or the date. With no sender's name
  // given, an incoming message is labelled with the chat's title, which is why "Ana" opens most
  // labels.
  const message = ChatMessage.create({ id: 1, date, ...fields });
  expect(messageLabel([message], { chatTitle: "Ana", isRead })).toBe(label);
});
