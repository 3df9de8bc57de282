/*
 * Builds the films, voice notes, music and documents that messages of the demo carry. Most of them
 * describe a sample that `sampleFile` registers; the large film and the documents go through
 * `files.add` with a function that supplies their bytes, and there the stated size has to agree
 * with what that function returns. Small previews come from the picture helpers, and voice notes
 * and round videos share `waveform`.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { chance } from "../core/random.ts";
import { toBase64 } from "../media/bytes.ts";
import { sample } from "../media/sample.ts";
import { stretchFilm } from "../media/stretchFilm.ts";
import type { Files } from "../state/Files.ts";
import { sampleFile } from "../state/sampleFile.ts";
import { miniature, small, square } from "./pictures.ts";

/** 100 heights of five bits each, packed as Telegram does. */
export function waveform(seed: number): string {
  // 100 values of 5 bits are 500 bits, or 62.5 bytes, rounded up to 63.
  const bytes = new Uint8Array(63);
  for (let i = 0; i < 100; i++) {
    // An arch over the whole recording: 0.4 at the start, 1 in the middle at i = 50, and back
    // towards 0.4.
    const loud = Math.sin((i / 100) * Math.PI) * 0.6 + 0.4;
    const value = Math.round(31 * loud * (0.25 + 0.75 * chance(seed, i)));
    const bit = i * 5;
    // Values lie end to end with their lowest bits first, so one may straddle two bytes. For i = 1
    // the bit is 5: a value of 19 becomes 608, of which 96 goes into byte 0 and 2 into byte 1. The
    // last value starts at bit 495 and ends in byte 62. More than 5 bits would spill into the next
    // value.
    const pair = value << (bit % 8);
    bytes[bit >> 3] = (bytes[bit >> 3] as number) | (pair & 255);
    if ((bit >> 3) + 1 < bytes.length)
      bytes[(bit >> 3) + 1] = (bytes[(bit >> 3) + 1] as number) | (pair >> 8);
  }
  return toBase64(bytes);
}

const thumbnail = (files: Files, path: string, width: number, height: number): td.thumbnail => ({
  "@type": "thumbnail",
  format: { "@type": "thumbnailFormatJpeg" },
  width,
  height,
  file: sampleFile(files, path),
});

/**
 * `facts` is spread last, so it replaces the defaults; `crossing` puts its own `video` in place of
 * the sample this way.
 */
const film = (files: Files, name: string, facts: Partial<td.video>): td.video =>
  make<td.video>({
    "@type": "video",
    width: 480,
    height: 270,
    file_name: `${name}.mp4`,
    mime_type: "video/mp4",
    supports_streaming: true,
    minithumbnail: miniature(`videos/${name}.mp4`),
    thumbnail: thumbnail(files, `thumbnails/${name}.jpg`, 320, 180),
    video: sampleFile(files, `videos/${name}.mp4`),
    ...facts,
  });

export const sailing = (files: Files): td.video =>
  film(files, "sailing", { duration: 8, width: 640, height: 360 });

/** Long and large enough to be watched while it loads; its index stands at the end. */
export const crossing = (files: Files): td.video =>
  film(files, "crossing", {
    duration: 120,
    video: files.add({
      key: "large crossing",
      folder: "videos",
      name: "large crossing.mp4",
      size: 24 * 1024 * 1024,
      // The sample is read and stretched when the bytes are asked for, while `size` is announced
      // beforehand. Both figures have to change together.
      bytes: async () => stretchFilm(await sample("videos/crossing.mp4").read(), 24 * 1024 * 1024),
    }),
  });

/** In a format that browsers can't show by themselves. */
export const phoneFilm = (files: Files): td.video => film(files, "phone", { duration: 6 });

export const waves = (files: Files): td.animation =>
  make<td.animation>({
    "@type": "animation",
    duration: 3,
    width: 320,
    height: 240,
    file_name: "waves.mp4",
    mime_type: "video/mp4",
    minithumbnail: miniature("animations/waves.mp4"),
    animation: sampleFile(files, "animations/waves.mp4"),
  });

export const roundVideo = (files: Files, seed: number): td.videoNote => ({
  "@type": "videoNote",
  duration: 5,
  waveform: waveform(seed),
  length: 240,
  minithumbnail: miniature("video_notes/round.mp4"),
  video: sampleFile(files, "video_notes/round.mp4"),
});

export function voice(files: Files, seconds: number, seed: number): td.voiceNote {
  // The length is rounded to one of three recordings: 10 seconds gives 9, 11 to 20 give 14, and
  // more gives 23. The number is also part of the sample's path, so a new length needs a sample of
  // that name.
  const duration = seconds > 20 ? 23 : seconds > 10 ? 14 : 9;
  return make<td.voiceNote>({
    "@type": "voiceNote",
    duration,
    waveform: waveform(seed),
    mime_type: "audio/ogg",
    voice: sampleFile(files, `voice/voice${duration}.ogg`),
  });
}

const tracks = [
  { title: "Slow Ferry", performer: "The Harbour Lights", rounds: 24, cover: "harbour" },
  { title: "Palmas de madrugada", performer: "Grupo Limonero", rounds: 21, cover: "flowers" },
  { title: "Snow on the Signal Box", performer: "Ines & the Late Trains", rounds: 30, cover: "snow" },
  { title: "Kitchen Waltz", performer: "Hausmusik am Kanal", rounds: 17, cover: "coffee" },
  {
    title: "A Very Long Name for a Rather Short Piece of Music in Three Quarter Time",
    performer: "Orchestra",
    rounds: 8,
    cover: "books",
  },
] as const;

export function track(files: Files, index: number): td.audio {
  // The index wraps around: with five tracks, 5 is the first again.
  const { title, performer, rounds, cover } = tracks[index % tracks.length] as (typeof tracks)[number];
  // The tune is repeated `rounds` times at 8 seconds each, so 24 rounds announce 192 seconds.
  // Duration and `repeat` must follow the same number.
  return make<td.audio>({
    "@type": "audio",
    duration: rounds * 8,
    title,
    performer,
    file_name: `${performer} - ${title}.mp3`,
    mime_type: "audio/mpeg",
    album_cover_minithumbnail: miniature(square(cover, 1)),
    album_cover_thumbnail: thumbnail(files, small(square(cover, 1)), 160, 160),
    audio: sampleFile(files, "music/tune.mp3", { name: `${performer} - ${title}.mp3`, repeat: rounds }),
  });
}

const types: Readonly<Record<string, string>> = {
  pdf: "application/pdf",
  csv: "text/csv",
  txt: "text/plain",
  svg: "image/svg+xml",
  html: "text/html",
};

/** A page with the file's name on it. */
function pdf(title: string): string {
  // Parentheses enclose a string in PDF and a backslash escapes, so either in the title could end
  // or garble the text drawn.
  const safe = title.replace(/[()\\]/g, "");
  const drawn = `BT /F1 24 Tf 72 720 Td (${safe}) Tj ET`;
  const objects = [
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    "<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>",
    `<</Length ${drawn.length}>>stream\n${drawn}\nendstream`,
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
  ];
  let text = "%PDF-1.4\n";
  // The callback both appends an object and notes where it began, so the order matters. The header
  // has 9 characters, hence object 1 is noted at 0000000009.
  const offsets = objects.map((object, index) => {
    const at = text.length;
    text += `${index + 1} 0 obj${object}endobj\n`;
    // An entry of the table must be exactly 20 bytes long, and the space before the line break is
    // one of them.
    return `${String(at).padStart(10, "0")} 00000 n \n`;
  });
  // Taken after the last object and before the table is added, because `startxref` has to point at
  // the word `xref`.
  const start = text.length;
  const end = `trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${start}\n%%EOF\n`;
  return `${text}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join("")}${end}`;
}

function textOf(name: string, extension: string): string {
  if (extension === "pdf") return pdf(name);
  if (extension === "csv") {
    // For i = 9 the row is `N5,Market Square,23:03`.
    const rows = Array.from(
      { length: 40 },
      (_, i) => `N${(i % 5) + 1},Market Square,${22 + (i >> 3)}:${String((i * 7) % 60).padStart(2, "0")}`,
    );
    return `line,stop,time\n${rows.join("\n")}\n`;
  }
  if (extension === "svg")
    return '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><circle cx="5" cy="5" r="4" fill="teal"/></svg>';
  if (extension === "html") return `<!doctype html><title>${name}</title><h1>${name}</h1>`;
  return `${name}\n\nWater the plants on Tuesday. The key is under the blue pot.\n`;
}

/** What a document that can be read shows of itself. */
const firstPage = (files: Files) => ({
  minithumbnail: miniature(square("books", 1)),
  thumbnail: thumbnail(files, small(square("books", 1)), 160, 160),
});

export function fileDocument(files: Files, name: string): td.document {
  // A name without a dot counts as its own extension: it gets the plain text and
  // `application/octet-stream`. Case matters too, so "PDF" isn't "pdf".
  const extension = name.split(".").at(-1) ?? "txt";
  // Encoded right away, because `size` needs the number of bytes, not of characters.
  const bytes = new TextEncoder().encode(textOf(name, extension));
  return make<td.document>({
    "@type": "document",
    file_name: name,
    mime_type: types[extension] ?? "application/octet-stream",
    ...(extension === "pdf" && firstPage(files)),
    document: files.add({
      key: `document:${name}`,
      folder: "documents",
      name,
      size: bytes.length,
      bytes: () => bytes,
    }),
  });
}
