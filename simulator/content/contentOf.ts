/*
 * Builds message contents for the simulated world from short descriptions: a text and, if
 * something comes with it, a kind and a word that says what. A table maps each kind to a function
 * that builds it, and without a kind the text itself becomes the content. Variation comes from a
 * seed passed in, not from chance, so the choices made here repeat for the same seed. The rule for
 * plain texts is exported, because messages that the user sends go through it too.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import type { World } from "../state/World.ts";
import { formatted } from "../text/markup.ts";
import { linkPreview, siteAddress } from "./links.ts";
import { fileDocument, roundVideo, sailing, track, voice, waves } from "./media.ts";
import { photoOf } from "./pictures.ts";
import { pollContent } from "./polls.ts";

/**
 * One signature for all kinds, so that they fit one table. What the second argument means depends
 * on the kind: a name, an emoji or a number of seconds.
 */
type Maker = (world: World, what: string, caption: td.formattedText, seed: number) => td.MessageContent;

const locations: Readonly<Record<string, readonly [latitude: number, longitude: number]>> = {
  harbour: [57.7065, 11.9536],
  hut: [47.4211, 10.9853],
};

const polls = {
  party: {
    question: "Music at the party?",
    options: [
      ["Accordion", 7],
      ["The playlist from last year", 4],
      ["Silence and good talk", 2],
    ],
    isPublic: true,
  },
  bridge: {
    question: "What shall the new footbridge be called?",
    options: [
      ["Swan Bridge", 1_204],
      ["Bridge of Sighs (the ferry's)", 987],
      ["The Short Cut", 1_377],
    ],
  },
  moon: {
    question: "How long would you walk to the moon?",
    options: [
      ["Nine years", 2_310],
      ["Ninety years", 1_045],
      ["I'd take the tram", 3_988],
    ],
    right: 0,
    explanation: "384,400 km, without a break for lunch.",
  },
} as const;

/**
 * Matches one pictograph with an optional variation selector and nothing around it. Emoji joined
 * from several, such as families, and flags made of letter pairs stay ordinary text.
 */
const onlyEmoji = /^(?:\p{Extended_Pictographic}\ufe0f?)$/u;

/** A text as a message holds it: a single emoji moves, and a known address gets its preview. */
export function textContent(world: World, text: td.formattedText): td.MessageContent {
  // An emoji that carries formatting stays a text, as the animated content has no room for
  // entities.
  if (onlyEmoji.test(text.text) && text.entities.length === 0) {
    // An emoji without a sticker still becomes an animated one, with only its size given.
    const animated_emoji =
      world.stickers.animatedEmoji(text.text) ??
      make<td.animatedEmoji>({ "@type": "animatedEmoji", sticker_width: 512, sticker_height: 512 });
    return { "@type": "messageAnimatedEmoji", animated_emoji, emoji: text.text };
  }
  return { "@type": "messageText", text, link_preview: linkPreview(world.files, text.text) };
}

const photo: Maker = ({ files }, what, caption, seed) =>
  make<td.messagePhoto>({ "@type": "messagePhoto", photo: photoOf(files, what, seed), caption });

const makers: Readonly<Record<string, Maker>> = {
  photo,
  album: photo,
  video: ({ files }, _, caption) =>
    make<td.messageVideo>({ "@type": "messageVideo", video: sailing(files), caption }),
  gif: ({ files }, _, caption) =>
    make<td.messageAnimation>({ "@type": "messageAnimation", animation: waves(files), caption }),
  round: ({ files }, _, __, seed) =>
    make<td.messageVideoNote>({ "@type": "messageVideoNote", video_note: roundVideo(files, seed) }),
  // The length arrives as text, so "12" becomes 12 seconds. A seed divisible by three gives a note
  // not yet listened to: 9 does, 7 doesn't.
  voice: ({ files }, seconds, caption, seed) =>
    make<td.messageVoiceNote>({
      "@type": "messageVoiceNote",
      voice_note: voice(files, Number(seconds), seed),
      caption,
      is_listened: seed % 3 > 0,
    }),
  audio: ({ files }, _, caption, seed) => ({
    "@type": "messageAudio",
    audio: track(files, seed % 5),
    caption,
  }),
  file: ({ files }, name, caption) => ({
    "@type": "messageDocument",
    document: fileDocument(files, name),
    caption,
  }),
  sticker: ({ stickers }, name) => ({
    "@type": "messageSticker",
    sticker: stickers.named(name),
    is_premium: false,
  }),
  // An unknown place gets a default point, while an unknown kind of media makes contentOf throw.
  location(_, name) {
    const [latitude, longitude] = locations[name] ?? [57.7, 11.95];
    return {
      "@type": "messageLocation",
      location: { "@type": "location", latitude, longitude, horizontal_accuracy: 0 },
    };
  },
  // The remainder plus one stays within 1 to 6; seed 13 gives 2.
  dice: (_, emoji, __, seed) =>
    make<td.messageDice>({ "@type": "messageDice", emoji: emoji || "🎲", value: (seed % 6) + 1 }),
  // The address replaces the caption and takes the way of a plain text, which is how it gets its
  // preview.
  link: (world, name) => textContent(world, formatted(siteAddress(name))),
  poll: (_, name) => pollContent(polls[name as keyof typeof polls] ?? polls.party),
};

/** The content of a message that a talk describes by a text and, perhaps, something that comes with it. */
export function contentOf(
  world: World,
  text: string,
  media: readonly [kind: string, what: string] | undefined,
  seed: number,
): td.MessageContent {
  const caption = formatted(text);
  if (!media) return textContent(world, caption);
  // A misspelt kind in a talk fails here with its name instead of passing as a message without its
  // media.
  const maker = makers[media[0]];
  if (!maker) throw new Error(`Nothing makes "${media[0]}"`);
  return maker(world, media[1], caption, seed);
}
