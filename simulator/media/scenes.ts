/*
 * Paints landscapes, animals, food and rooms by name. `paintScene` derives a key from name and
 * seed, picks a light with it and hands the scene a function `r` that turns a salt into a number
 * for that key. Scenes work from back to front: mostly `sunAndSky` first, then hills through
 * `wave` and `peaks`, then trees, houses and details, each covering what lies behind. Heights run
 * from 0 at the top to 1 at the bottom, and widths are measured against `p.span`. The light
 * reaches the colours through `tint`.
 */
import { chance, pick, seedOf } from "../core/random.ts";
import { type Colour, colour, mix, Picture } from "./Picture.ts";

/**
 * One time of day. `haze` is blended into distant things, and `near` is the share of night in the
 * colours. `near` also works as a switch: above 0.2 windows are lit in several scenes, and above
 * 0.5 stars replace the clouds.
 */
interface Light {
  readonly sky: readonly Colour[];
  /**
   * Must not be empty, since the lake takes its water from the first colour.
   */
  readonly sun: Colour;
  readonly haze: Colour;
  readonly near: number;
}

const c = colour;
/**
 * The first entry has to stay the bright one without any night, because the dog is always painted
 * in it.
 */
const lights: readonly Light[] = [
  { sky: [c("#5aa6e0"), c("#a9d5f2"), c("#e8f4f8")], sun: c("#fffbe6"), haze: c("#c4dceb"), near: 0 },
  {
    sky: [c("#3b3f72"), c("#b0567c"), c("#f28e59"), c("#fbd38a")],
    sun: c("#fff0c0"),
    haze: c("#d98a72"),
    near: 0.25,
  },
  { sky: [c("#8fb7c9"), c("#d9dfd8"), c("#f2e9d8")], sun: c("#ffffff"), haze: c("#cfd8d6"), near: 0.05 },
  { sky: [c("#0d1b3e"), c("#213a6b"), c("#4c6a96")], sun: c("#f3f6ff"), haze: c("#30487a"), near: 0.55 },
  { sky: [c("#6fb6c9"), c("#f6c9a8"), c("#fbe3c0")], sun: c("#fff6dc"), haze: c("#e6bfa6"), near: 0.12 },
];
const night = c("#0b1430");

/**
 * `r` is asked by salt and not in sequence, so a detail can be added without shifting the others.
 * Using a salt twice ties two details to the same number.
 */
type Paint = (p: Picture, r: (salt: number) => number, light: Light) => void;

/**
 * Gives the height of a rolling line at each x. It uses up three salts from `salt` on, so lines in
 * one scene need salts at least three apart to be unrelated. The sines add up to at most 0.92 of
 * `height`: base 0.56 with height 0.05 stays between 0.514 and 0.606.
 */
const wave = (r: (salt: number) => number, salt: number, base: number, height: number) => {
  const [a, b, d] = [r(salt) * 6, r(salt + 1) * 6, r(salt + 2) * 6];
  return (x: number) =>
    base - height * (0.5 * Math.sin(x * 2.3 + a) + 0.3 * Math.sin(x * 5.1 + b) + 0.12 * Math.sin(x * 13 + d));
};

/**
 * Gives a ridge with five summits, roughly 0.45 apart and starting near the left edge, each with
 * 0.4 to 1 of the full height. It uses the salts from `salt` to `salt + 4` for places and from
 * `salt + 9` to `salt + 13` for sizes.
 */
const peaks = (r: (salt: number) => number, salt: number, base: number, height: number) => {
  const tops = Array.from({ length: 5 }, (_, i) => [
    r(salt + i) * 0.3 + i * 0.45 - 0.1,
    0.4 + r(salt + i + 9) * 0.6,
  ]);
  return (x: number) => {
    // Smaller y is higher, so the minimum picks the tallest slope at each x, and the base remains
    // where none reaches. With base 0.6, height 0.34 and size 1 the summit is at 0.26, and 0.2
    // beside it the slope has come down to 0.26 + 0.2 × 0.95 = 0.45.
    let y = base;
    for (const [at = 0, size = 0] of tops)
      y = Math.min(y, base - height * size + Math.abs(x - at) * (0.75 + size * 0.2));
    // Two small ripples keep the slopes from looking ruled.
    return y + Math.sin(x * 60 + salt) * 0.004 + Math.sin(x * 23) * 0.006;
  };
};

/**
 * `bottom` is where the sky's colours end, for scenes whose horizon lies higher than the lower
 * edge. The sun's place takes salts 1 and 2.
 */
function sunAndSky(p: Picture, r: (salt: number) => number, light: Light, bottom = 1): void {
  p.sky(light.sky, 0, bottom);
  const [x, y] = [p.span * (0.15 + r(1) * 0.7), 0.16 + r(2) * 0.2];
  p.glow(x, y, 0.55, light.sun, 0.55);
  p.oval(x, y, 0.045, 0.045, light.sun);
  // Only the light with `near` 0.55 gets here. It has stars in the colour of its sun, and the
  // return leaves out the clouds.
  if (light.near > 0.5) {
    for (let i = 0; i < 60; i++)
      p.oval(r(i + 50) * p.span, r(i + 150) * 0.5, 0.0025, 0.0025, light.sun, r(i + 250));
    return;
  }
  for (let i = 0; i < 3; i++) {
    const [cx, cy] = [r(i + 20) * p.span, 0.08 + r(i + 24) * 0.2];
    // Five faint ovals overlap into one cloud, denser in the middle, with the outer ones slightly
    // lower. `r(k)` does not depend on `i`, so the three clouds share their shape and differ only
    // in place.
    for (let k = 0; k < 5; k++) {
      p.oval(cx + (k - 2) * 0.05, cy + Math.abs(k - 2) * 0.008, 0.06, 0.022 + r(k) * 0.012, light.sun, 0.35);
    }
  }
}

/**
 * Haze goes in first and night second, so that distant hills darken at night along with their
 * haze. `distance` is the share of haze, 0 for things close by.
 */
const tint = (base: string, light: Light, distance = 0): Colour =>
  mix(mix(c(base), light.haze, distance), night, light.near);

/**
 * Each tree is four triangles that widen downwards. For a size of 0.2 on ground 1 their tips are
 * at 0.8, 0.84, 0.88 and 0.92, and the lowest ends at 0.987, just above the ground. The salts are
 * fixed, so a second call in the same scene begins with the same places and sizes.
 */
function pines(p: Picture, r: (salt: number) => number, ground: number, count: number, paint: Colour): void {
  for (let i = 0; i < count; i++) {
    const x = r(i + 300) * p.span;
    const size = 0.1 + r(i + 400) * 0.14;
    for (let k = 0; k < 4; k++) {
      const top = ground - size + (k * size) / 5;
      const half = 0.012 + k * size * 0.07;
      p.shape(
        [
          [x, top],
          [x + half, top + size / 3],
          [x - half, top + size / 3],
        ],
        paint,
      );
    }
  }
}

/**
 * `x` is the left edge and `ground` the foot of the wall. The roof is added on top of `h`, 0.4 of
 * the width high, and juts out by 6 percent on both sides.
 */
function house(
  p: Picture,
  x: number,
  ground: number,
  w: number,
  h: number,
  wall: Colour,
  roof: Colour,
  lamp: Colour,
): void {
  p.box(x, ground - h, w, h, wall);
  p.shape(
    [
      [x - w * 0.06, ground - h],
      [x + w / 2, ground - h - w * 0.4],
      [x + w * 1.06, ground - h],
    ],
    roof,
  );
  const columns = 2;
  // Storeys are about as high as the house is wide: 0.34 by 0.1 gives 3 rows. At least one is
  // needed, because the heights below are divided by it.
  const rows = Math.max(1, Math.round(h / w));
  for (let i = 0; i < columns; i++) {
    for (let k = 0; k < rows; k++) {
      // Windows start at 0.18 and 0.6 of the width and are 0.22 wide, which leaves 0.18 of wall at
      // either side.
      p.box(
        x + w * (0.18 + i * 0.42),
        ground - h + (h * (k + 0.25)) / rows,
        w * 0.22,
        (h / rows) * 0.5,
        lamp,
      );
    }
  }
}

const walls = ["#c8553d", "#e0b25a", "#d9d4c3", "#7d9d9c", "#b5838d", "#577590"].map(c);

/**
 * The keys are more than labels: `sceneNames` exports them, and `paintScene` mixes them into its
 * key, so a renamed scene also gets other details.
 */
const scenes: Readonly<Record<string, Paint>> = {
  lake(p, r, light) {
    sunAndSky(p, r, light, 0.62);
    p.below(peaks(r, 30, 0.6, 0.34), tint("#6d83a0", light, 0.45));
    p.below(wave(r, 60, 0.56, 0.05), tint("#4f7a5c", light, 0.2));
    // The uppermost sky colour, darkened to three quarters. `map` returns a plain array of
    // numbers, hence the cast.
    const water = (light.sky[0] as Colour).map((v) => v * 0.75) as unknown as Colour;
    p.below(() => 0.6, mix(water, light.haze, 0.25));
    for (let i = 0; i < 40; i++) {
      // Glints lower down are closer and therefore wider: 0.025 at 0.62, but about 0.107 at 0.95.
      const y = 0.62 + r(i + 500) * 0.33;
      p.oval(r(i + 600) * p.span, y, 0.02 + (y - 0.6) * 0.25, 0.0022, light.sun, 0.35);
    }
    // Ground at 1.02 lies below the picture, so these trees stand in front with their feet cut
    // off.
    pines(p, r, 1.02, 7, tint("#21432f", light));
  },
  mountain(p, r, light) {
    sunAndSky(p, r, light);
    // The share of haze falls from 0.4 over 0.15 to none, which sets the ridges one behind the
    // other.
    p.below(peaks(r, 40, 0.72, 0.55), tint("#7f93ab", light, 0.4));
    p.below(peaks(r, 70, 0.85, 0.5), tint("#54697f", light, 0.15));
    p.below(wave(r, 80, 0.82, 0.06), tint("#4e7d4b", light));
    pines(p, r, 0.93, 16, tint("#274a33", light));
  },
  forest(p, r, light) {
    sunAndSky(p, r, light);
    p.below(wave(r, 40, 0.5, 0.08), tint("#6f9b76", light, 0.4));
    pines(p, r, 0.78, 26, tint("#4b7a57", light, 0.2));
    p.below(wave(r, 90, 0.78, 0.04), tint("#3f6a42", light));
    // The path widens from 0.05 of the span at the horizon to 0.37 at the lower edge.
    p.shape(
      [
        [p.span * 0.45, 0.78],
        [p.span * 0.5, 0.78],
        [p.span * 0.72, 1],
        [p.span * 0.35, 1],
      ],
      tint("#c9ab7c", light),
    );
    pines(p, r, 1.05, 6, tint("#1e3b2a", light));
  },
  beach(p, r, light) {
    sunAndSky(p, r, light, 0.55);
    p.below(() => 0.48, tint("#2f86a6", light));
    // Salts 7 apart give each strip of water its own line, as `wave` takes three. Sand then covers
    // the last strip from below.
    for (let i = 0; i < 4; i++)
      p.below(wave(r, 100 + i * 7, 0.62 + i * 0.035, 0.01), tint(i % 2 ? "#dff1f2" : "#49a3b8", light), 0.8);
    p.below(wave(r, 140, 0.76, 0.02), tint("#ecd3a0", light));
    const x = p.span * (0.2 + r(5) * 0.5);
    p.stroke([x, 0.62], [x + 0.02, 0.9], 0.012, tint("#f4f1ea", light));
    p.shape(
      [
        [x - 0.17, 0.68],
        [x + 0.005, 0.56],
        [x + 0.19, 0.66],
      ],
      tint("#d8574a", light),
    );
    // Shares its tip with the larger shape before it and so becomes a pale panel of the parasol.
    p.shape(
      [
        [x - 0.05, 0.672],
        [x + 0.005, 0.56],
        [x + 0.07, 0.668],
      ],
      tint("#fbf6ea", light),
    );
  },
  city(p, r, light) {
    sunAndSky(p, r, light);
    const lamp = light.near > 0.2 ? c("#ffd98a") : tint("#dfeaf0", light);
    // Layer 0 is the back row: its feet are 0.06 higher, its walls hazier, and its houses are not
    // shortened by 0.08, so that their roofs show above the front row.
    for (let layer = 0; layer < 2; layer++) {
      for (let i = 0; i < 9; i++) {
        const h = 0.22 + r(i + layer * 20 + 30) * 0.35;
        const w = 0.1 + r(i + layer * 20 + 50) * 0.07;
        const x = i * p.span * 0.118 - 0.03;
        house(
          p,
          x,
          0.98 - (1 - layer) * 0.06,
          w,
          h - layer * 0.08,
          tint(layer ? "#5f6f86" : "#8d9db3", light, 0.3 * (1 - layer)),
          tint("#48566b", light),
          lamp,
        );
      }
    }
    // Comes after the houses to cover the feet of the front row, which reach down to 0.98.
    p.below(() => 0.95, tint("#3b4454", light));
  },
  village(p, r, light) {
    sunAndSky(p, r, light);
    p.below(wave(r, 30, 0.55, 0.1), tint("#7fa26d", light, 0.25));
    p.below(wave(r, 45, 0.7, 0.05), tint("#5f8f50", light));
    for (let i = 0; i < 6; i++) {
      const w = 0.13 + r(i + 60) * 0.06;
      house(
        p,
        0.05 + i * p.span * 0.16,
        0.82 + r(i + 70) * 0.06,
        w,
        w * (0.8 + r(i + 80) * 0.5),
        mix(pick(walls, 7, i, Math.floor(r(3) * 9)), night, light.near),
        tint("#6b3a2e", light),
        light.near > 0.2 ? c("#ffd98a") : tint("#dceaf2", light),
      );
    }
  },
  harbour(p, r, light) {
    sunAndSky(p, r, light, 0.6);
    // Wall colours depend on `i` alone, so every harbour has the same row of them under its own
    // light.
    for (let i = 0; i < 8; i++) {
      house(
        p,
        i * p.span * 0.13,
        0.6,
        0.14,
        0.2 + r(i + 30) * 0.1,
        mix(pick(walls, 3, i), night, light.near),
        tint("#5a4038", light),
        c("#f7e3b0"),
      );
    }
    // Drawn after the houses, it cuts the quay off at exactly their ground line.
    p.below(() => 0.6, tint("#33607d", light));
    for (let i = 0; i < 3; i++) {
      const [x, y] = [p.span * (0.15 + i * 0.3 + r(i + 70) * 0.08), 0.74 + r(i + 80) * 0.13];
      p.shape(
        [
          [x - 0.11, y],
          [x + 0.13, y],
          [x + 0.08, y + 0.05],
          [x - 0.07, y + 0.05],
        ],
        mix(pick(walls, 5, i), night, light.near),
      );
      p.stroke([x, y], [x, y - 0.27], 0.006, tint("#4a3b30", light));
      p.shape(
        [
          [x + 0.008, y - 0.26],
          [x + 0.1, y - 0.03],
          [x + 0.008, y - 0.03],
        ],
        tint("#fbf7ee", light),
      );
    }
  },
  snow(p, r, light) {
    sunAndSky(p, r, light);
    p.below(peaks(r, 30, 0.65, 0.4), tint("#b9cadb", light, 0.2));
    p.below(wave(r, 60, 0.7, 0.06), tint("#eef4f8", light));
    pines(p, r, 0.85, 9, tint("#35564b", light));
    p.below(wave(r, 90, 0.86, 0.03), tint("#ffffff", light));
    for (let i = 0; i < 70; i++) p.oval(r(i + 200) * p.span, r(i + 300), 0.004, 0.004, c("#ffffff"), 0.8);
  },
  flowers(p, r, light) {
    sunAndSky(p, r, light);
    p.below(wave(r, 30, 0.42, 0.04), tint("#6a9a55", light));
    const petals = ["#e4572e", "#f2b134", "#e8e4f5", "#a06cd5", "#ef6f9a"].map(c);
    for (let i = 0; i < 60; i++) {
      // Flowers go from far to near, so later ones cover earlier ones. Their size grows with y,
      // from 0.0145 at 0.5 to about 0.04 at the lower edge.
      const y = 0.5 + (i / 60) * 0.55;
      const size = 0.012 + (y - 0.45) * 0.05;
      const x = r(i + 40) * p.span;
      p.stroke([x, y], [x + size * 0.3, y + size * 5], size * 0.25, tint("#3f7039", light));
      const paint = mix(pick(petals, 1, i), night, light.near);
      // Six petals, 1.047 radians or 60 degrees apart, each turned to point away from the middle.
      for (let k = 0; k < 6; k++)
        p.oval(
          x + Math.cos(k * 1.047) * size,
          y + Math.sin(k * 1.047) * size,
          size * 0.75,
          size * 0.55,
          paint,
          1,
          k * 1.047,
        );
      p.oval(x, y, size * 0.5, size * 0.5, c("#f9d65c"));
    }
  },
  // Indoors, so the light is not used; wall and fur are picked by numbers from `r` instead.
  cat(p, r) {
    const wall = pick(["#8fb8b0", "#e4c9a8", "#b8b5d6", "#dfa98f"].map(c), 2, Math.floor(r(1) * 50));
    p.sky([wall, mix(wall, c("#ffffff"), 0.3)]);
    p.box(0, 0.78, p.span, 0.22, c("#a9795a"));
    const fur = pick(["#d98b45", "#5b5b63", "#efe6da", "#8b6b52"].map(c), 3, Math.floor(r(2) * 50));
    const x = p.span / 2;
    p.oval(x + 0.27, 0.74, 0.16, 0.035, mix(fur, c("#000000"), 0.15), 1, -0.5);
    p.oval(x, 0.72, 0.23, 0.22, fur);
    for (const side of [-1, 1]) {
      p.shape(
        [
          [x + side * 0.2, 0.16],
          [x + side * 0.05, 0.31],
          [x + side * 0.19, 0.42],
        ],
        fur,
      );
      p.shape(
        [
          [x + side * 0.18, 0.22],
          [x + side * 0.1, 0.31],
          [x + side * 0.17, 0.36],
        ],
        c("#f0b6ac"),
      );
    }
    // The head follows the ears to cover where they join, and precedes the face.
    p.oval(x, 0.43, 0.205, 0.175, fur);
    for (const side of [-1, 1]) {
      p.oval(x + side * 0.085, 0.41, 0.038, 0.043, c("#d9e27a"));
      p.oval(x + side * 0.085, 0.41, 0.013, 0.037, c("#1c1c1c"));
      p.oval(x + side * 0.08, 0.88, 0.06, 0.035, mix(fur, c("#ffffff"), 0.35));
      for (let k = -1; k <= 1; k++)
        p.stroke(
          [x + side * 0.06, 0.5 + k * 0.008],
          [x + side * 0.28, 0.49 + k * 0.035],
          0.004,
          c("#fdfdfd"),
        );
    }
    p.shape(
      [
        [x - 0.022, 0.475],
        [x + 0.022, 0.475],
        [x, 0.5],
      ],
      c("#d9776a"),
    );
  },
  dog(p, r, light) {
    // Always the first light, whatever was picked, so the colours below need no `tint`.
    sunAndSky(p, r, lights[0] ?? light);
    p.below(wave(r, 30, 0.66, 0.03), c("#6ea551"));
    const fur = pick(["#c98f55", "#f0e9df", "#4d3b31", "#b3a492"].map(c), 3, Math.floor(r(2) * 50));
    const dark = mix(fur, c("#2a1a12"), 0.35);
    const x = p.span / 2;
    p.oval(x, 0.86, 0.2, 0.25, fur);
    p.oval(x, 0.44, 0.19, 0.2, fur);
    for (const side of [-1, 1]) p.oval(x + side * 0.2, 0.45, 0.06, 0.16, dark, 1, side * -0.25);
    p.oval(x, 0.53, 0.1, 0.09, mix(fur, c("#ffffff"), 0.5));
    p.oval(x, 0.49, 0.036, 0.026, c("#1f1a19"));
    p.oval(x, 0.6, 0.032, 0.05, c("#e5717b"));
    for (const side of [-1, 1]) {
      p.oval(x + side * 0.08, 0.39, 0.023, 0.027, c("#241a16"));
      p.oval(x + side * 0.075, 0.382, 0.007, 0.007, c("#ffffff"));
    }
    p.box(x - 0.13, 0.645, 0.26, 0.03, c("#c9403a"));
  },
  cake(p, r) {
    p.sky([c("#f4dcd0"), c("#fbeee6")]);
    p.box(0, 0.74, p.span, 0.26, c("#b98963"));
    const x = p.span / 2;
    p.oval(x, 0.8, 0.42, 0.06, c("#fbfbfb"));
    const cream = pick(["#f7c9d4", "#fff3d6", "#d9ecd0", "#d4c2ef"].map(c), 1, Math.floor(r(1) * 40));
    // A box between two flat ovals looks like a cylinder; the upper oval is drawn later, as cream
    // over the edge.
    p.box(x - 0.32, 0.5, 0.64, 0.28, c("#8a5a3c"));
    p.oval(x, 0.78, 0.32, 0.045, c("#7a4d32"));
    p.box(x - 0.32, 0.6, 0.64, 0.04, cream);
    p.oval(x, 0.5, 0.32, 0.06, cream);
    for (let i = 0; i < 9; i++) {
      const at = x - 0.3 + i * 0.075;
      p.oval(at, 0.53 + Math.sin(i * 2) * 0.015, 0.035, 0.05, cream);
      p.oval(at, 0.475, 0.026, 0.026, c("#cf3347"));
    }
    for (let i = 0; i < 4; i++) {
      const at = x - 0.15 + i * 0.1;
      p.box(at - 0.007, 0.33, 0.014, 0.14, pick(walls, 9, i));
      p.glow(at, 0.3, 0.08, c("#ffe9a0"), 0.7);
      p.oval(at, 0.3, 0.009, 0.022, c("#ff9f2e"));
    }
  },
  coffee(p, r) {
    p.sky([c("#6a4a36"), c("#8d6547")]);
    for (let i = 0; i < 9; i++) p.box(0, i * 0.12 + r(i) * 0.01, p.span, 0.004, c("#4b3325"), 0.6);
    const x = p.span * (0.4 + r(3) * 0.2);
    p.oval(x, 0.52, 0.33, 0.33, c("#ebe5da"));
    p.oval(x, 0.52, 0.24, 0.24, c("#d7cfc0"));
    p.oval(x + 0.26, 0.4, 0.07, 0.045, c("#f8f5ef"), 1, -0.6);
    p.oval(x, 0.5, 0.21, 0.21, c("#faf8f3"));
    p.oval(x, 0.5, 0.18, 0.18, c("#a9713f"));
    // Leaves shrink from 0.09 to 0.03 and alternate between milk and coffee. Each lies over the
    // larger one before it, which leaves the pattern in the foam.
    for (let k = 0; k < 5; k++) {
      const size = 0.09 - k * 0.015;
      for (const side of [-1, 1])
        p.oval(
          x + side * size * 0.5,
          0.42 + k * 0.04,
          size,
          size * 0.45,
          k % 2 ? c("#a9713f") : c("#f3e3c8"),
          0.9,
          side * 0.7,
        );
    }
  },
  food(p, r) {
    p.sky([c("#e9e2d6"), c("#d9cdb9")]);
    const x = p.span / 2;
    p.oval(x + 0.01, 0.52, 0.43, 0.43, c("#b9aa92"), 0.5);
    p.oval(x, 0.5, 0.42, 0.42, c("#fdfcf9"));
    p.oval(x, 0.5, 0.33, 0.33, c("#ede7da"));
    const bits = ["#d9482b", "#5c9440", "#f0c04a", "#8a3d2c", "#f4ead2", "#2f6b3c"].map(c);
    for (let i = 0; i < 70; i++) {
      // The root spreads the bits evenly over the plate. Without it they would crowd in the
      // middle: a number of 0.25 now gives half the radius, which encloses a quarter of the area.
      const [angle, distance] = [r(i + 10) * 6.283, Math.sqrt(r(i + 100)) * 0.27];
      p.oval(
        x + Math.cos(angle) * distance,
        0.5 + Math.sin(angle) * distance,
        0.02 + r(i) * 0.035,
        0.015 + r(i + 3) * 0.02,
        pick(bits, 5, i),
        1,
        r(i + 200) * 3,
      );
    }
  },
  bread(p, r) {
    p.sky([c("#d7c3a5"), c("#c2a67f")]);
    const x = p.span / 2;
    p.oval(x, 0.6, 0.46, 0.25, c("#7b4a25"), 0.4);
    p.oval(x, 0.54, 0.45, 0.25, c("#a5652e"));
    p.oval(x, 0.5, 0.41, 0.2, c("#c98743"));
    for (let i = 0; i < 5; i++) p.oval(x - 0.26 + i * 0.13, 0.47, 0.026, 0.13, c("#f1d5a3"), 0.9, 0.5);
    for (let i = 0; i < 90; i++)
      p.oval(r(i) * p.span, 0.3 + r(i + 90) * 0.6, 0.003, 0.003, c("#fff6e6"), 0.7);
  },
  desk(p, r) {
    p.sky([c("#e6e0d5"), c("#f3efe8")], 0, 0.6);
    p.below(() => 0.6, c("#b48a62"));
    const x = p.span / 2;
    p.box(x - 0.38, 0.14, 0.76, 0.46, c("#2c313a"));
    p.box(x - 0.36, 0.16, 0.72, 0.41, c("#1d2733"));
    const lines = ["#7fc4ff", "#ffb86b", "#9be38d", "#d7a6ff", "#e6edf3"].map(c);
    for (let i = 0; i < 13; i++) {
      let at = x - 0.33 + Math.floor(r(i) * 4) * 0.03;
      // No word starts beyond `x + 0.28`, and the width is cut so that none passes `x + 0.33`,
      // inside the screen's edge at `x + 0.36`.
      for (let k = 0; k < 4 && at < x + 0.28; k++) {
        const width = 0.03 + r(i * 9 + k) * 0.1;
        p.box(at, 0.185 + i * 0.029, Math.min(width, x + 0.33 - at), 0.011, pick(lines, i, k));
        at += width + 0.015;
      }
    }
    p.box(x - 0.3, 0.72, 0.5, 0.1, c("#dedede"));
    p.oval(x + 0.33, 0.77, 0.035, 0.055, c("#efefef"));
    p.box(x + 0.47, 0.48, 0.1, 0.15, pick(walls, 4, Math.floor(r(1) * 9)));
  },
  books(p, r) {
    p.sky([c("#5d4632"), c("#6d5440")]);
    for (let shelf = 0; shelf < 3; shelf++) {
      const ground = 0.31 + shelf * 0.33;
      let x = 0.02;
      // Books are added until the shelf is full, so their number follows from their widths and
      // from the shape of the picture.
      for (let i = 0; x < p.span - 0.03; i++) {
        const w = 0.025 + r(shelf * 50 + i) * 0.035;
        const h = 0.17 + r(shelf * 50 + i + 200) * 0.1;
        const paint = mix(pick(walls, shelf, i, 3), c("#33261b"), r(i) * 0.4);
        p.box(x, ground - h, w - 0.003, h, paint);
        p.box(x + w * 0.2, ground - h * 0.8, w * 0.5, h * 0.08, c("#f1e3c2"), 0.7);
        x += w;
      }
      p.box(0, ground, p.span, 0.02, c("#33261b"));
    }
  },
  tram(p, r, light) {
    sunAndSky(p, r, light);
    for (let i = 0; i < 7; i++)
      house(
        p,
        i * p.span * 0.15,
        0.78,
        0.18,
        0.34 + r(i) * 0.16,
        tint("#bfb3a3", light, 0.2),
        tint("#7c5b4c", light),
        c("#f3e6c2"),
      );
    p.below(() => 0.78, tint("#6e7075", light));
    const x = p.span * 0.2;
    const body = mix(
      pick(["#d94f30", "#e8b93c", "#3c8d6e", "#2f6fae"].map(c), 3, Math.floor(r(4) * 30)),
      night,
      light.near,
    );
    p.box(x, 0.48, 0.78, 0.34, body);
    p.box(x, 0.7, 0.78, 0.025, c("#f6efe0"));
    for (let i = 0; i < 5; i++)
      p.box(x + 0.03 + i * 0.15, 0.53, 0.12, 0.13, light.near > 0.2 ? c("#ffe6a6") : c("#bfe0ea"));
    for (let i = 0; i < 4; i++) p.oval(x + 0.12 + i * 0.18, 0.83, 0.035, 0.035, c("#24262b"));
    // The pole ends at 0.33, where it meets the wire drawn next.
    p.stroke([x + 0.4, 0.48], [x + 0.5, 0.33], 0.006, c("#333333"));
    p.box(0, 0.325, p.span, 0.004, c("#333333"));
  },
  garden(p, r, light) {
    sunAndSky(p, r, light);
    p.below(wave(r, 30, 0.5, 0.03), tint("#7faa5e", light));
    for (let row = 0; row < 5; row++) {
      const y = 0.56 + row * 0.095;
      p.box(0, y, p.span, 0.05, tint("#6b4a33", light));
      for (let i = 0; i < 16; i++) {
        // Plants are shifted by up to half a step, which keeps them in order along the row.
        const x = (i + r(row * 20 + i) * 0.5) * p.span * 0.065;
        for (let k = -1; k <= 1; k++)
          p.oval(
            x + k * 0.012,
            y + 0.005,
            0.01,
            0.028,
            tint(row % 2 ? "#4d8f3b" : "#79b04a", light),
            1,
            k * 0.6,
          );
        if (row % 2 === 0) p.oval(x, y + 0.02, 0.011, 0.011, tint("#d8432f", light));
      }
    }
  },
  bicycle(p, r, light) {
    sunAndSky(p, r, light);
    p.below(wave(r, 30, 0.6, 0.05), tint("#78a267", light));
    p.below(() => 0.82, tint("#b7aa95", light));
    const [x, y, wheel] = [p.span * 0.5, 0.72, 0.15];
    const frame = mix(pick(walls, 8, Math.floor(r(6) * 20)), night, light.near);
    const dark = c("#23262b");
    for (const side of [-1, 1]) {
      for (let i = 0; i < 48; i++) {
        const at = (i / 48) * 6.283;
        p.oval(x + side * 0.23 + Math.cos(at) * wheel, y + Math.sin(at) * wheel, 0.011, 0.011, dark);
      }
      // Each stroke runs through the hub from rim to rim, so six of them make twelve spokes.
      for (let i = 0; i < 6; i++)
        p.stroke(
          [x + side * 0.23 - Math.cos(i / 2) * wheel, y - Math.sin(i / 2) * wheel],
          [x + side * 0.23 + Math.cos(i / 2) * wheel, y + Math.sin(i / 2) * wheel],
          0.002,
          dark,
        );
    }
    // The tubes below share these joints, so moving one point keeps the frame connected.
    const [rear, front, seat, bar, pedal] = [
      [x - 0.23, y],
      [x + 0.23, y],
      [x - 0.1, y - 0.22],
      [x + 0.16, y - 0.23],
      [x - 0.03, y],
    ] as const;
    for (const [a, b] of [
      [rear, seat],
      [seat, pedal],
      [rear, pedal],
      [pedal, bar],
      [seat, bar],
      [front, bar],
    ] as const)
      p.stroke(a, b, 0.016, frame);
    p.oval(seat[0], seat[1] - 0.02, 0.05, 0.014, dark);
    p.stroke(bar, [bar[0] - 0.02, bar[1] - 0.05], 0.012, dark);
  },
  aurora(p, r) {
    p.sky([c("#071126"), c("#0d2340"), c("#163a4f")]);
    for (let i = 0; i < 90; i++)
      p.oval(r(i) * p.span, r(i + 100) * 0.7, 0.0022, 0.0022, c("#ffffff"), r(i + 5));
    for (let band = 0; band < 3; band++) {
      const line = wave(r, band * 9 + 20, 0.3 + band * 0.09, 0.12);
      // Glows of 0.15 at steps of 0.03 overlap so much that they merge into one curtain along the
      // line.
      for (let x = 0; x < p.span; x += 0.03)
        p.glow(x, line(x), 0.15, band === 1 ? c("#8c6bd8") : c("#59f0a8"), 0.12);
    }
    p.below(peaks(r, 60, 0.92, 0.25), c("#050b16"));
    pines(p, r, 1.02, 14, c("#02060c"));
  },
};

/**
 * Names come in the order of the table; a scene added there gets its sample pictures without
 * further changes.
 */
export const sceneNames = Object.keys(scenes);

/** Paints one of the known scenes; the seed chooses its light and its details. */
export function paintScene(name: string, seed: number, width: number, height: number): Picture {
  const picture = new Picture(width, height);
  // With the name in the key, one seed gives different scenes different lights. The size is left
  // out, so a picture and its small version show the same thing as long as their proportions
  // agree.
  const key = seedOf(name) ^ seed;
  // An unknown name gets the lake, though with details that follow from that name.
  const paint = scenes[name] ?? (scenes.lake as Paint);
  paint(picture, (salt) => chance(key, salt), pick(lights, key, 1));
  return picture;
}
