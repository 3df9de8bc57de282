// Makes samples.generated.ts: the few films, sounds and stickers that the simulator can't encode itself.
// Needs ffmpeg. Run from the root:
//   npx rolldown simulator/media/makeSamples.ts --platform node -o /tmp/makeSamples.mjs && node /tmp/makeSamples.mjs

import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { colour as c, Picture } from "./Picture.ts";
import { paintPortrait } from "./portrait.ts";
import { paintScene } from "./scenes.ts";
import { paintBlob } from "./stickers.ts";

const folder = mkdtempSync(join(tmpdir(), "samples-"));
const samples: Record<string, string> = {};

function encode(name: string, inputs: string[], output: string[], input?: Buffer): void {
  const file = join(folder, name);
  const args = [
    "-loglevel",
    "error",
    "-y",
    ...inputs,
    ...output,
    "-map_metadata",
    "-1",
    "-fflags",
    "+bitexact",
    file,
  ];
  const { status, stderr } = spawnSync("ffmpeg", args, { input, maxBuffer: 2 ** 30 });
  if (status !== 0) throw new Error(`${name}: ${stderr}`);
  const bytes = readFileSync(file);
  samples[name] = bytes.toString("base64");
  console.log(name, bytes.length);
}

const rawOf = (picture: Picture): Buffer => {
  const { width, height, pixels, alpha } = picture;
  const raw = Buffer.alloc(width * height * 4);
  for (let i = 0; i < width * height; i++) {
    for (let k = 0; k < 3; k++) raw[i * 4 + k] = pixels[i * 3 + k] as number;
    raw[i * 4 + 3] = (alpha[i] as number) * 255;
  }
  return raw;
};

const frames = (count: number, paint: (time: number) => Picture) =>
  Buffer.concat(Array.from({ length: count }, (_, i) => rawOf(paint(i / count))));

const video = (width: number, height: number, rate: number) => [
  "-f",
  "rawvideo",
  "-pix_fmt",
  "rgba",
  "-s",
  `${width}x${height}`,
  "-r",
  String(rate),
  "-i",
  "-",
];

const aac = ["-c:a", "aac", "-b:a", "20k"];
/** A small film for any player; a higher `loss` makes it smaller. */
const film = (loss: number, sound: readonly string[]) => [
  ..."-c:v libx264 -preset veryslow -pix_fmt yuv420p -movflags +faststart".split(" "),
  "-crf",
  String(loss),
  ...sound,
];

function sound(seconds: number, wave: (time: number) => number): string {
  const rate = 24_000;
  const raw = Buffer.alloc(seconds * rate * 2);
  for (let i = 0; i < seconds * rate; i++)
    raw.writeInt16LE(Math.round(Math.max(-1, Math.min(1, wave(i / rate))) * 30_000), i * 2);
  const file = join(folder, `${seconds}-${Object.keys(samples).length}-${Math.floor(wave(0.37) * 1e6)}.raw`);
  writeFileSync(file, raw);
  return file;
}
const pcm = (file: string) => ["-f", "s16le", "-ar", "24000", "-ac", "1", "-i", file];

const scale = [0, 2, 4, 7, 9, 12, 9, 7, 4, 7, 2, 4, 0, -3, 0, 0];
/** Somebody humming, syllable by syllable. */
const hum = (base: number, pace: number) => (time: number) => {
  const beat = time * pace;
  const note = scale[Math.floor(beat) % scale.length] ?? 0;
  const pitch = base * 2 ** (note / 12) * (1 + 0.006 * Math.sin(time * 33));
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
  const note = scale[(Math.floor(beat) * 3 + shift) % scale.length] ?? 0;
  const bass = [0, -3, -7, -5][Math.floor(time / 2) % 4] ?? 0;
  return pluck(392 * 2 ** (note / 12), (beat % 1) / 4) * 0.35 + pluck(98 * 2 ** (bass / 12), time % 1) * 0.4;
};

const lake = paintScene("lake", 2, 640, 360);
encode(
  "sailing.mp4",
  [...pcm(sound(8, hum(196, 1.5))), ...video(640, 360, 12)],
  film(33, aac),
  frames(96, (time) => {
    const p = new Picture(640, 360);
    p.pixels.set(lake.pixels);
    const [x, y] = [0.2 + time * 1.3, 0.74 + Math.sin(time * 20) * 0.008];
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
    return p;
  }),
);
encode(
  "waves.mp4",
  video(320, 240, 12),
  film(34, ["-an"]),
  frames(36, (time) => {
    const p = new Picture(320, 240);
    p.sky([c("#5aa6e0"), c("#d8eef7")]);
    p.oval(1, 0.25, 0.09, 0.09, c("#fff3b8"));
    for (let i = 0; i < 4; i++) {
      const turn = time * Math.PI * 2 * (i % 2 ? 1 : -1);
      p.below(
        (x) => 0.45 + i * 0.14 + 0.035 * Math.sin(x * 6 + turn + i),
        c(["#5fb3c9", "#3f97b5", "#2c7b9c", "#1d5f80"][i] ?? "#1d5f80"),
      );
    }
    return p;
  }),
);
const face = paintPortrait(11, 240);
encode(
  "round.mp4",
  [...pcm(sound(5, hum(150, 2.4))), ...video(240, 240, 12)],
  film(32, aac),
  frames(60, (time) => {
    const p = new Picture(240, 240);
    p.pixels.set(face.pixels);
    p.oval(0.5, 0.57, 0.045, 0.012 + 0.03 * Math.abs(Math.sin(time * 38)), c("#7d2a2a"));
    return p;
  }),
);
for (const [seconds, base, pace] of [
  [9, 175, 2.2],
  [14, 220, 1.8],
  [23, 140, 2.6],
] as const) {
  encode(`voice${seconds}.ogg`, pcm(sound(seconds, hum(base, pace))), [
    "-c:a",
    "libopus",
    "-b:a",
    "8k",
    "-application",
    "voip",
  ]);
}
encode("tune.mp3", pcm(sound(8, tune(0))), [
  "-c:a",
  "libmp3lame",
  "-b:a",
  "24k",
  "-write_xing",
  "0",
  "-id3v2_version",
  "0",
]);
for (const mood of ["wave", "thanks", "thumbs", "party", "facepalm", "hello"]) {
  encode(
    `${mood}.webp`,
    video(512, 512, 1),
    ["-c:v", "libwebp", "-quality", "55", "-frames:v", "1"],
    rawOf(paintBlob(mood, 512)),
  );
}
encode(
  "dance.webm",
  video(512, 512, 15),
  ["-c:v", "libvpx-vp9", "-crf", "42", "-b:v", "0", "-pix_fmt", "yuva420p", "-auto-alt-ref", "0", "-an"],
  frames(30, (time) => paintBlob("party", 512, time)),
);

const lines = Object.entries(samples).map(([name, data]) => `  "${name}":\n    "${data}",`);
const text = `// Made by makeSamples.ts.\n\nexport const samples = {\n${lines.join("\n")}\n} as const;\n`;
writeFileSync("simulator/media/samples.generated.ts", text);
console.log("all", text.length);
rmSync(folder, { recursive: true });
