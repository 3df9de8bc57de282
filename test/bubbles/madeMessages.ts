/*
 * Builds messages by hand for the gallery: passing or rare states, and input meant to upset the
 * drawing. Both lists go through one maker that supplies defaults and takes ids from a counter
 * shared by the module. Copies of a real photo draw from the same counter, so that made messages
 * don't share an id. The photo is optional, and without it fewer or plainer messages come out.
 */
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import type { MessageTextEntity } from "../../src/records/MessageTextEntity.ts";

/**
 * In seconds, as message dates are, and read once, so made messages share one date unless they
 * bring their own.
 */
const now = Math.floor(Date.now() / 1000);
let nextId = 1;

/**
 * The given fields come last and win over the defaults, the sender's name and content type among
 * them.
 */
function made(text: string, fields: Partial<ChatMessage> = {}): ChatMessage {
  return ChatMessage.create({
    id: nextId++,
    text,
    date: now,
    contentType: "messageText",
    senderName: "Ana",
    ...fields,
  });
}

/**
 * Offset and length count UTF-16 units, as string indices do. They aren't checked, which the
 * hostile samples rely on.
 */
const entity = (type: string, offset: number, length: number, more = {}): MessageTextEntity => ({
  type: `textEntityType${type}`,
  offset,
  length,
  ...more,
});

/**
 * Each entity starts one character after the one before and covers 2000. The first spans 0 to 1999
 * and the last 999 to 2998, so characters 999 to 1999 lie inside all thousand at once.
 */
const hostileEntities = Array.from({ length: 1000 }, (_, index) =>
  entity(["Bold", "Italic", "TextUrl", "Spoiler", "Code"][index % 5]!, index, 2000, {
    url: "javascript:alert(document.domain)",
  }),
);

/**
 * The reaction counts are 1, 3 and 9, and the middle one is chosen.
 */
const thrown: Partial<ChatMessage> = {
  contentType: "messageDice",
  diceEmoji: "🎲",
  diceValue: 4,
  reactions: ["👍", "🔥", "😁"].map((emoji, index) => ({
    emoji,
    customEmojiId: 0n,
    count: 3 ** index,
    isChosen: index === 1,
  })),
};

const translated: Partial<ChatMessage> = {
  translationText: "How are you?",
  reactions: [
    { emoji: "👍", customEmojiId: 0n, count: 2, isChosen: true },
    { emoji: "⭐", customEmojiId: 0n, count: 50, isChosen: false, isPaid: true },
  ],
};

/** One of everything that brings words along, with all that can stand around them. */
function carried(photo: ChatMessage | undefined, more: Partial<ChatMessage>): ChatMessage[] {
  // Without a photo `image` is undefined, yet the messages are still made, with the picture's size
  // but no picture.
  const { image } = photo ?? {};
  const words = "Comment ça va ?";
  const picture = { image, imageWidth: 900, imageHeight: 600 };
  const file = (fileName: string) => ({ fileName, size: 5_000_000, file: { id: 1 }, isDownloaded: false });
  // The first part carries the words, reactions and translation; the others are placeholders
  // stripped of them. The stripping comes last because `more` would bring them back.
  const album = (mediaAlbumId: bigint, parts: readonly Partial<ChatMessage>[]) =>
    parts.map((part, index) =>
      made(index === 0 ? words : "", {
        ...part,
        ...more,
        mediaAlbumId,
        ...(index > 0 && { isPlaceholder: true, reactions: [], translationText: undefined }),
      }),
    );
  // Received albums get the ids 21 and 22, own ones 11 and 12. The two albums of a side follow
  // each other directly, so with equal ids the gallery would join them into one.
  const side = more.isOutgoing ? 10n : 20n;
  // Twelve messages: seven single ones, an album of three pictures and one of two files. `states`
  // asks for them twice, first as received and then as own.
  return [
    made(words, more),
    made(words, { ...picture, ...more }),
    made("[Image]", { ...picture, ...more, isPlaceholder: true }),
    made(words, { image, document: file("Plan of the harbour.pdf"), ...more }),
    made(words, { voice: { file: { id: 2 }, duration: 7 }, ...more }),
    made(words, { music: { title: "Low tide", performer: "Oscar", cover: image, duration: 60 }, ...more }),
    made("[Sticker]", { image, stickerFileId: 3, isPlaceholder: true, ...more }),
    ...album(side + 1n, [picture, picture, picture]),
    ...album(side + 2n, [{ image, document: file("One.pdf") }, { document: file("Two.pdf") }]),
  ];
}

/** States that pass too quickly to be met in a chat. */
export function states(photo: ChatMessage | undefined): ChatMessage[] {
  const own = { isOutgoing: true };
  // The photo's copies each take a new id because the gallery uses ids as keys. In the last
  // message the formulas sit at 0 to 12, 16 to 22 and 27 to 38, which leaves " as " and " and " as
  // plain words; a changed text needs new offsets.
  return [
    made("On its way", { ...own, isSending: true }),
    made("It never got there", { ...own, isFailed: true }),
    made("Edited and seen by many", { isEdited: true, viewCount: 12_345 }),
    made("Comment ça va ?", { isTranslating: true }),
    made("Comment ça va ? Regarde sur exemple.org", {
      translationText: "How are you? Look at example.org",
    }),
    made("Sent by somebody important", {
      senderRole: "owner",
      senderIsPremium: true,
      senderAccentColorId: 2,
    }),
    ...(photo
      ? [
          { ...photo, ...own, id: nextId++, isSending: true, uploadProgress: 0.4, reactions: [] },
          { ...photo, id: nextId++, text: "", isPlaceholder: true },
          { ...photo, id: nextId++, text: "", isPlaceholder: true, imageWidth: 9000, imageHeight: 9 },
          { ...photo, id: nextId++, text: "A very tall picture", imageWidth: 200, imageHeight: 2000 },
          { ...photo, id: nextId++, text: "", isPlaceholder: true, imageWidth: 200, imageHeight: 2000 },
          { ...photo, id: nextId++, text: "A secret picture", hasSpoiler: true },
        ]
      : []),
    made("With the drawings", {
      ...own,
      contentType: "messageDocument",
      document: { fileName: "Offer.pdf", size: 5_000_000, file: { id: 1 }, isDownloaded: true },
      isSending: true,
      uploadProgress: 0.3,
    }),
    made("[Voice]", { ...own, isPlaceholder: true, voice: { file: { id: 2 }, duration: 7 } }),
    ...[{}, own].flatMap((side) =>
      carried(photo, { ...side, ...translated, forwardSenderName: "The Blue Door" }),
    ),
    made("", {
      ...own,
      contentType: "messageAudio",
      music: { title: "Without a cover or a file", duration: 0 },
    }),
    made("🎲", { ...thrown, isEdited: true }),
    made("[Call]", { isCall: true, callDuration: 75, reactions: thrown.reactions }),
    made("🎲", {
      ...thrown,
      ...own,
      replyToMessageId: 1,
      replyToText: "Who begins?",
      replyToSenderName: "Ana",
    }),
    made("An answer to nothing", { replyToMessageId: 1, replyToIsDeleted: true }),
    made("a² + b² = c² as e=mc^2 and \\frac{a}{b}", {
      textEntities: [
        entity("MathematicalExpression", 0, 12),
        entity("MathematicalExpression", 16, 6),
        entity("MathematicalExpression", 27, 11),
      ],
    }),
  ];
}

/** What only somebody with bad intentions sends, or a broken program. */
export function hostile(): ChatMessage[] {
  // The out-of-range sample has 43 characters: Bold begins before the text, Underline runs far
  // past its end, Code starts beyond it, and Italic crosses both Bold and Underline. Other samples
  // have no place to break a line, pile up combining marks, leave a change of writing direction
  // open, or hold null for an entity. In the last one the words show one host while the link leads
  // to another.
  return [
    made("x".repeat(4000), { textEntities: hostileEntities }),
    made("A".repeat(600)),
    made("Entities out of range and across each other", {
      textEntities: [
        entity("Bold", -5, 12),
        entity("Italic", 4, 14),
        entity("Underline", 12, 9000),
        entity("Code", 9000, 4),
      ],
    }),
    made(
      `Z${"\u0337\u0322\u0327\u0316\u0318\u031c\u0348\u035a".repeat(9)}algo${"\u0352\u0357\u0306\u034b\u030f".repeat(12)} text`,
    ),
    made("\u202eturned around\u202e, and left so"),
    made("This one can't be drawn at all", { textEntities: [null as never] }),
    made("a script behind a name", {
      textEntities: [entity("TextUrl", 2, 6, { url: "javascript:alert(1)" })],
    }),
    made(".a".repeat(2000)),
    made("Your bank: www.bank.example", {
      textEntities: [entity("TextUrl", 11, 16, { url: "https://bank.example.evil.example/login" })],
    }),
  ];
}
