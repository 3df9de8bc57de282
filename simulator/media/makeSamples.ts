// Makes what is missing in samples/, and then samples.json, which says what must be known of the files before
// they are read. To have a file made again, delete it; one that comes from elsewhere is simply put there.
// Needs ffmpeg, and cjpeg of libjpeg-turbo. Run from the root:
//   npx rolldown simulator/media/makeSamples.ts --platform node -o /tmp/makeSamples.mjs && node /tmp/makeSamples.mjs

import { spawnSync } from "node:child_process";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { colour as c, Picture } from "./Picture.ts";
import { pictureVariants } from "./pictureVariants.ts";
import { paintPortrait } from "./portrait.ts";
import type { SampleFacts } from "./sample.ts";
import { paintScene, sceneNames } from "./scenes.ts";
import { paintBlob } from "./stickers.ts";

/**
 * Every sample is named by its path below this folder, and those paths are also the keys of the
 * index.
 */
const samples = "simulator/media/samples";
const index = `${samples}.json`;
/**
 * Facts from the last run. Those of files whose size is unchanged are carried over at the end,
 * which saves probing them again; without an index all are gathered anew.
 */
const known: Record<string, SampleFacts> = existsSync(index) ? JSON.parse(readFileSync(index, "utf8")) : {};
const folder = mkdtempSync(join(tmpdir(), "samples-"));

/**
 * Everything costly, such as painting frames or computing sound, belongs inside `write`, since
 * that runs only when the file is missing.
 */
function make(name: string, write: (path: string) => void): void {
  const path = join(samples, name);
  if (existsSync(path)) return;
  console.log(name);
  // A new file may happen to have the size of the old one. With the old entry left in, the loop at
  // the end would take it for unchanged and keep its old measures and miniature.
  delete known[name];
  mkdirSync(dirname(path), { recursive: true });
  write(path);
}

/**
 * Waits for the program, feeds it `input` on its standard input and returns what it prints. If it
 * could not be started, `status` is null and `error` says why; otherwise what it wrote to stderr
 * goes into the message. The raised `maxBuffer` leaves room for output far above Node's default
 * limit.
 */
function run(program: string, args: readonly string[], input?: Buffer): Buffer {
  const { status, stdout, stderr, error } = spawnSync(program, args, { input, maxBuffer: 2 ** 30 });
  if (status !== 0) throw error ?? new Error(`${program}: ${stderr}`);
  return stdout;
}

/**
 * ffmpeg applies options to the next file named after them, so `inputs` must end each group with
 * its `-i`, and the options in `output` stand right before the path.
 */
function encode(path: string, inputs: readonly string[], output: readonly string[], input?: Buffer): void {
  const plain = "-map_metadata -1 -fflags +bitexact".split(" ");
  run("ffmpeg", ["-loglevel", "error", "-y", ...inputs, ...output, ...plain, path], input);
}

/**
 * Turns three colour values and a separate alpha from 0 to 1 into four bytes for each pixel: pixel
 * 10 reads `pixels` 30 to 32 and fills bytes 40 to 43.
 */
const rawOf = (picture: Picture): Buffer => {
  const { width, height, pixels, alpha } = picture;
  const raw = Buffer.alloc(width * height * 4);
  for (let i = 0; i < width * height; i++) {
    for (let k = 0; k < 3; k++) raw[i * 4 + k] = pixels[i * 3 + k] as number;
    raw[i * 4 + 3] = (alpha[i] as number) * 255;
  }
  return raw;
};

/**
 * Time runs from 0 up to, but not including, 1: with 36 frames the last is painted at 35/36. A
 * motion that repeats after 1 therefore loops without showing one frame twice.
 */
const frames = (count: number, paint: (time: number) => Picture) =>
  Buffer.concat(Array.from({ length: count }, (_, i) => rawOf(paint(i / count))));

/**
 * Raw frames carry no header, so size, pixel format and rate must be told before `-i -`. The
 * length follows from the number of frames: 96 at a rate of 12 last 8 seconds, which callers match
 * to their sound.
 */
const video = (width: number, height: number, rate: number) =>
  `-f rawvideo -pix_fmt rgba -s ${width}x${height} -r ${rate} -i -`.split(" ");

const aac = ["-c:a", "aac", "-b:a", "20k"];
/** A small film for any player; a higher `loss` makes it smaller. */
const film = (loss: number, sound: readonly string[]) => [
  ..."-c:v libx264 -preset veryslow -pix_fmt yuv420p -movflags +faststart".split(" "),
  "-crf",
  String(loss),
  ...sound,
];

/**
 * Writes mono samples of 16 bits, so 8 seconds become 8 × 24000 × 2 = 384000 bytes. Each call
 * overwrites the same file, so it must be encoded before the next call. The clamp keeps samples
 * within ±30000, as `writeInt16LE` throws beyond the range of 16 bits.
 */
function sound(seconds: number, wave: (time: number) => number): string {
  const rate = 24_000;
  const raw = Buffer.alloc(seconds * rate * 2);
  for (let i = 0; i < seconds * rate; i++)
    raw.writeInt16LE(Math.round(Math.max(-1, Math.min(1, wave(i / rate))) * 30_000), i * 2);
  const file = join(folder, "sound.raw");
  writeFileSync(file, raw);
  return file;
}
/**
 * Describes the headerless file from `sound`; rate, sample format and channel count must change
 * together with it.
 */
const pcm = (file: string) => ["-f", "s16le", "-ar", "24000", "-ac", "1", "-i", file];

/**
 * Steps in semitones from the base note, where 12 is an octave: 7 makes 196 Hz into 196 ×
 * 2^(7/12), about 294 Hz.
 */
const scale = [0, 2, 4, 7, 9, 12, 9, 7, 4, 7, 2, 4, 0, -3, 0, 0];
/** Somebody humming, syllable by syllable. */
const hum = (base: number, pace: number) => (time: number) => {
  const beat = time * pace;
  const note = scale[Math.floor(beat) % scale.length] ?? 0;
  const pitch = base * 2 ** (note / 12) * (1 + 0.006 * Math.sin(time * 33));
  // The swell is zero where one beat ends and the next begins, so the jump to another note makes
  // no click. Every eighth beat is almost silent, like a breath.
  const swell = Math.sin(Math.PI * (beat % 1)) ** 0.6 * (Math.floor(beat) % 8 === 7 ? 0.15 : 1);
  let sum = 0;
  for (let k = 1; k <= 6; k++) sum += Math.sin(2 * Math.PI * pitch * k * time) / k ** 1.6;
  return sum * swell * 0.35;
};
/** A plucked tune with a bass. */
const tune = (shift: number) => (time: number) => {
  const pluck = (pitch: number, since: number) =>
    (Math.sin(2 * Math.PI * pitch * since) + 0.4 * Math.sin(4 * Math.PI * pitch * since)) *
    Math.exp(-since * 4.5);
  const beat = time * 4;
  // Steps of 3 through 16 notes touch every one before repeating, because 3 and 16 share no
  // divisor. At four beats a second that takes 4 seconds, while the bass needs 8 for its four
  // notes.
  const note = scale[(Math.floor(beat) * 3 + shift) % scale.length] ?? 0;
  const bass = [0, -3, -7, -5][Math.floor(time / 2) % 4] ?? 0;
  return pluck(392 * 2 ** (note / 12), (beat % 1) / 4) * 0.35 + pluck(98 * 2 ** (bass / 12), time % 1) * 0.4;
};

/** A boat whose deck's middle lies there. */
function sail(p: Picture, x: number, y: number): void {
  p.shape(
    [
      [x - 0.12, y],
      [x + 0.14, y],
      [x + 0.09, y + 0.055],
      [x - 0.08, y + 0.055],
    ],
    c("#c8553d"),
  );
  p.stroke([x, y], [x, y - 0.33], 0.008, c("#4a3b30"));
  p.shape(
    [
      [x + 0.01, y - 0.32],
      [x + 0.12, y - 0.03],
      [x + 0.01, y - 0.03],
    ],
    c("#fbf7ee"),
  );
  p.shape(
    [
      [x - 0.01, y - 0.29],
      [x - 0.09, y - 0.03],
      [x - 0.01, y - 0.03],
    ],
    c("#f1e6cf"),
  );
}

/**
 * Painted once and copied into every frame. It must have the size of the film, since `pixels.set`
 * copies values by position alone.
 */
const lake = paintScene("lake", 2, 640, 360);
make("videos/sailing.mp4", (path) =>
  encode(
    path,
    [...pcm(sound(8, hum(196, 1.5))), ...video(640, 360, 12)],
    film(33, aac),
    frames(96, (time) => {
      const p = new Picture(640, 360);
      p.pixels.set(lake.pixels);
      sail(p, 0.2 + time * 1.3, 0.74 + Math.sin(time * 20) * 0.008);
      return p;
    }),
  ),
);
/** A boat crosses the lake in two minutes. The index stands at the end, as phones write it. */
const evening = paintScene("lake", 1, 480, 270);
// 600 frames at 5 a second match the 120 seconds of sound. `-g 25` puts a key frame at least every
// 5 seconds, so a player can jump into the film. The options are spelled out because `film` would
// move the index to the front.
make("videos/crossing.mp4", (path) =>
  encode(
    path,
    [...pcm(sound(120, tune(1))), ...video(480, 270, 5)],
    "-c:v libx264 -preset veryslow -pix_fmt yuv420p -crf 40 -g 25 -c:a aac -b:a 8k".split(" "),
    frames(600, (time) => {
      const p = new Picture(480, 270);
      p.pixels.set(evening.pixels);
      sail(p, 1.65 - time * 1.5, 0.74 + Math.sin(time * 200) * 0.006);
      return p;
    }),
  ),
);
/** In a format that no browser plays everywhere. */
make("videos/phone.mp4", (path) =>
  encode(
    path,
    [...pcm(sound(6, hum(220, 2))), ...video(480, 270, 10)],
    [..."-c:v libx265 -x265-params log-level=none -tag:v hvc1 -pix_fmt yuv420p -crf 34".split(" "), ...aac],
    frames(60, (time) => {
      const p = new Picture(480, 270);
      p.pixels.set(evening.pixels);
      sail(p, 0.2 + time * 1.3, 0.74);
      return p;
    }),
  ),
);
make("animations/waves.mp4", (path) =>
  encode(
    path,
    video(320, 240, 12),
    film(34, ["-an"]),
    frames(36, (time) => {
      const p = new Picture(320, 240);
      p.sky([c("#5aa6e0"), c("#d8eef7")]);
      p.oval(1, 0.25, 0.09, 0.09, c("#fff3b8"));
      for (let i = 0; i < 4; i++) {
        // Each layer makes one whole turn during the film, so the last frame leads back into the
        // first; neighbouring layers run in opposite directions.
        const turn = time * Math.PI * 2 * (i % 2 ? 1 : -1);
        p.below(
          (x) => 0.45 + i * 0.14 + 0.035 * Math.sin(x * 6 + turn + i),
          c(["#5fb3c9", "#3f97b5", "#2c7b9c", "#1d5f80"][i] ?? "#1d5f80"),
        );
      }
      return p;
    }),
  ),
);
/**
 * The same seed as for `profile_photos/face-11`, so it is the same face.
 */
const face = paintPortrait(11, 240);
make("video_notes/round.mp4", (path) =>
  encode(
    path,
    [...pcm(sound(5, hum(150, 2.4))), ...video(240, 240, 12)],
    film(32, aac),
    frames(60, (time) => {
      const p = new Picture(240, 240);
      p.pixels.set(face.pixels);
      // Over the film the absolute sine rises and falls about 38 / π = 12 times, as often as there
      // are syllables in 5 seconds at a pace of 2.4.
      p.oval(0.5, 0.57, 0.045, 0.012 + 0.03 * Math.abs(Math.sin(time * 38)), c("#7d2a2a"));
      return p;
    }),
  ),
);
for (const [seconds, base, pace] of [
  [9, 175, 2.2],
  [14, 220, 1.8],
  [23, 140, 2.6],
] as const) {
  make(`voice/voice${seconds}.ogg`, (path) =>
    encode(path, pcm(sound(seconds, hum(base, pace))), "-c:a libopus -b:a 8k -application voip".split(" ")),
  );
}
// Without the Xing frame and the ID3v2 tag the file begins directly with sound.
make("music/tune.mp3", (path) => {
  const plain = "-c:a libmp3lame -b:a 24k -write_xing 0 -id3v2_version 0";
  encode(path, pcm(sound(8, tune(0))), plain.split(" "));
});
for (const mood of ["wave", "thanks", "thumbs", "party", "facepalm", "hello"]) {
  make(`stickers/${mood}.webp`, (path) => {
    const still = "-c:v libwebp -quality 55 -frames:v 1";
    encode(path, video(512, 512, 1), still.split(" "), rawOf(paintBlob(mood, 512)));
  });
}
// `yuva420p` keeps the transparency, which libvpx can encode only with alternate reference frames
// switched off. With `-b:v 0`, `-crf` alone governs the quality.
make("stickers/dance.webm", (path) =>
  encode(
    path,
    video(512, 512, 15),
    ["-c:v", "libvpx-vp9", "-crf", "42", "-b:v", "0", "-pix_fmt", "yuva420p", "-auto-alt-ref", "0", "-an"],
    frames(30, (time) => paintBlob("party", 512, time)),
  ),
);

// Reads the finished films, so it must come after them. A height of -2 keeps the proportions and
// gives an even number: 640x360 becomes 320x180.
for (const name of ["sailing", "crossing", "phone"])
  make(`thumbnails/${name}.jpg`, (path) =>
    encode(
      path,
      ["-i", join(samples, `videos/${name}.mp4`)],
      "-frames:v 1 -vf scale=320:-2 -q:v 4".split(" "),
    ),
  );

const tables = join(folder, "tables");
/** Fine where colours change slowly, as in a sky, and coarse in the details. */
const table = (base: number, slope: number) =>
  Array.from({ length: 64 }, (_, at) => base + slope * ((at >> 3) + (at & 7))).join(" ");
// The first table is for brightness, the second for colour. Entries grow from the top left corner
// to the bottom right: 10 to 206 and 12 to 292, where `-baseline` caps what exceeds 255. The file
// must exist before the first `toJpeg`.
writeFileSync(tables, `${table(10, 14)}\n${table(12, 20)}\n`);

const toJpeg = (pixmap: Buffer, options: string) =>
  run("cjpeg", ["-qtables", tables, "-baseline", "-optimize", ...options.split(" ")], pixmap);

/**
 * The clamped array rounds and limits values to 0 to 255, where a plain Buffer would wrap them
 * around. Alpha is dropped, as the format has none.
 */
function pixmapOf({ width, height, pixels }: Picture): Buffer {
  const head = Buffer.from(`P6 ${width} ${height} 255\n`);
  return Buffer.concat([head, Buffer.from(Uint8ClampedArray.from(pixels))]);
}

/** A picture and its small version. */
function paint(name: string, sides: readonly number[], painter: (side: number) => Picture): void {
  // The first side gives the full picture and the second the small one; a third would get the same
  // name as the second and be skipped.
  for (const [index, side] of sides.entries()) {
    make(`${name}${index === 0 ? "" : "-small"}.jpg`, (path) => {
      writeFileSync(path, toJpeg(pixmapOf(painter(side)), "-quality 50 -qslots 0,1,1 -progressive"));
    });
  }
}

for (const name of sceneNames) {
  for (let variant = 0; variant < pictureVariants.photo; variant++) {
    // Variants 1 and 5 are upright: a side of 1280 gives 960x1280 for them and 1280x960 for the
    // others.
    const isUpright = variant % 4 === 1;
    paint(`photos/${name}-${variant}`, [1280, 320], (side) =>
      isUpright ? paintScene(name, variant, side * 0.75, side) : paintScene(name, variant, side, side * 0.75),
    );
  }
  for (let variant = 0; variant < pictureVariants.square; variant++)
    // Most of these are bright, which suits small pictures.
    paint(`profile_photos/${name}-${variant}`, [640, 160], (side) =>
      paintScene(name, 4 - variant, side, side),
    );
}
for (let variant = 0; variant < pictureVariants.face; variant++)
  paint(`profile_photos/face-${variant}`, [640, 160], (side) => paintPortrait(variant, side));

/** Whatever can be seen has its measures, and a miniature to show before it is loaded. */
function factsOf(name: string): SampleFacts {
  const path = join(samples, name);
  const { size } = statSync(path);
  if (!/\.(jpg|mp4)$/.test(name)) return { size };
  const measures = "-v error -select_streams v -show_entries stream=width,height -of csv=p=0".split(" ");
  const answer = run("ffprobe", [...measures, path]).toString();
  const [width = 0, height = 0] = answer.split(",").map(Number);
  if (name.endsWith("-small.jpg")) return { size, width, height };
  // The longer side becomes 40: a film of 640x360 gets a miniature of 40x23.
  const scale = 40 / Math.max(width, height);
  const [w, h] = [Math.round(width * scale), Math.round(height * scale)];
  const first = `-frames:v 1 -vf scale=${w}:${h}:flags=area -f image2pipe -c:v ppm -`.split(" ");
  const pixmap = run("ffmpeg", ["-loglevel", "error", "-i", path, ...first]);
  // With one slot given, cjpeg uses table 0 for colour as well.
  const data = toJpeg(pixmap, "-quality 35 -qslots 0").toString("base64");
  return { size, width, height, miniature: { width: w, height: h, data } };
}

const facts: Record<string, SampleFacts> = {};
for (const name of readdirSync(samples, { recursive: true, encoding: "utf8" }).sort()) {
  const info = statSync(join(samples, name));
  // Facts are rebuilt from the folder, so entries of deleted files vanish. A file put there by
  // hand is measured when its name is new or its size differs.
  if (info.isFile()) facts[name] = known[name]?.size === info.size ? known[name] : factsOf(name);
}
writeFileSync(index, JSON.stringify(facts));
run("npx", ["biome", "format", "--write", index]);
// Only now, because `factsOf` still needs the tables for its miniatures.
rmSync(folder, { recursive: true });
