/*
 * Builds small looping vector animations in the Lottie JSON format that animated stickers use.
 * Small helpers write still values, moving values, outlines and filled groups; bodies and motions
 * are tables built from them. animationJson joins one body, one motion and an optional face into a
 * single layer, and compressed turns text into gzip bytes.
 */
import type { Colour } from "./Picture.ts";

type Point = readonly [number, number];

/**
 * A property without animation: a is 0 and k holds the value itself, whereas a moving one has 1
 * and a list of keyframes.
 */
const still = (value: unknown) => ({ a: 0, k: value });

/** Values at moments from 0 to 1 of the loop, with soft changes between them. */
const moving = (length: number, steps: readonly (readonly [number, readonly number[]])[]) => ({
  a: 1,
  k: steps.map(([time, s]) => ({ t: time * length, s, i: { x: [0.5], y: [1] }, o: { x: [0.5], y: [0] } })),
});

/**
 * Lottie wants colour parts from 0 to 1, so the 0 to 255 values are divided; the added 1 is alpha,
 * and opacity goes up to 100.
 */
const fill = (paint: Colour) => ({ ty: "fl", c: still([...paint.map((v) => v / 255), 1]), o: still(100) });
const oval = (at: Point, size: Point) => ({ ty: "el", p: still(at), s: still(size) });
/**
 * Each bend is the handle leaving its point, relative to that point. The arriving handle is its
 * negative, so the curve passes through smoothly; points without a bend get straight corners.
 */
const outline = (points: readonly Point[], bend: readonly Point[] = []) => ({
  ty: "sh",
  ks: still({
    c: true,
    v: points,
    i: points.map((_, index) => bend[index]?.map((v) => -v) ?? [0, 0]),
    o: points.map((_, index) => bend[index] ?? [0, 0]),
  }),
});

/**
 * The fill applies to the shapes listed before it, and the group ends with a transform that
 * changes nothing.
 */
const group = (paint: Colour, ...shapes: object[]) => ({
  ty: "gr",
  it: [
    ...shapes,
    fill(paint),
    { ty: "tr", p: still([0, 0]), a: still([0, 0]), s: still([100, 100]), r: still(0), o: still(100) },
  ],
});

/**
 * The keys s, r and p are the layer's scale, rotation and position, and they replace its still
 * values. Each motion ends in the pose it starts with, a full turn counting as the same, so the
 * loop has no jump.
 */
const motions = {
  beat: {
    s: [
      [0, [100, 100]],
      [0.2, [116, 116]],
      [0.4, [98, 98]],
      [0.6, [110, 110]],
      [1, [100, 100]],
    ],
  },
  spin: {
    r: [
      [0, [0]],
      [1, [360]],
    ],
  },
  hop: {
    p: [
      [0, [256, 300]],
      [0.3, [256, 215]],
      [0.6, [256, 300]],
      [1, [256, 300]],
    ],
    s: [
      [0, [108, 92]],
      [0.3, [94, 108]],
      [0.6, [108, 92]],
      [1, [108, 92]],
    ],
  },
  sway: {
    r: [
      [0, [-12]],
      [0.5, [12]],
      [1, [-12]],
    ],
  },
} as const;

const heart = outline(
  [
    [0, -70],
    [150, -60],
    [0, 160],
    [-150, -60],
  ],
  [
    [40, -100],
    [0, 80],
    [-50, -40],
    [0, -80],
  ],
);
/**
 * Ten points, 36 degrees apart, alternate between radius 180 and 80. The first lies at (0, -180),
 * straight up because y points down.
 */
const star = outline(
  Array.from({ length: 10 }, (_, i): Point => {
    const [angle, radius] = [(i * Math.PI) / 5 - Math.PI / 2, i % 2 ? 80 : 180];
    return [Math.cos(angle) * radius, Math.sin(angle) * radius];
  }),
);
const flame = outline(
  [
    [0, -180],
    [120, 60],
    [0, 170],
    [-120, 60],
  ],
  [
    [30, 70],
    [0, 70],
    [-70, 0],
    [0, -90],
  ],
);

/**
 * All bodies are drawn around (0, 0), the layer's anchor, so they turn and grow about that point.
 */
const bodies = { heart, star, flame, ball: oval([0, 0], [320, 300]) } as const;

export interface AnimationPlan {
  readonly body: keyof typeof bodies;
  readonly motion: keyof typeof motions;
  readonly paint: Colour;
  readonly hasFace: boolean;
}

/**
 * Earlier groups lie on top in Lottie, so the white glints come before the dark eyes, and the face
 * is put before the body.
 */
const face = [
  group([255, 255, 255], oval([-44, -22], [14, 16]), oval([54, -22], [14, 16])),
  group([42, 33, 48], oval([-48, -14], [34, 44]), oval([50, -14], [34, 44])),
  group(
    [110, 34, 51],
    outline(
      [
        [-46, 36],
        [46, 36],
        [0, 84],
      ],
      [
        [0, 0],
        [0, 26],
        [-34, 0],
      ],
    ),
  ),
];

/** An animated sticker's drawing as JSON text; a sticker file holds it compressed. */
export function animationJson({ body, motion, paint, hasFace }: AnimationPlan): string {
  // At 60 frames a second, 90 frames last 1.5 seconds; a step at 0.2 falls on frame 18.
  const length = 90;
  const moves = Object.fromEntries(
    Object.entries(motions[motion]).map(([key, steps]) => [key, moving(length, steps)]),
  );
  return JSON.stringify({
    tgs: 1,
    v: "5.5.2",
    fr: 60,
    ip: 0,
    op: length,
    w: 512,
    h: 512,
    nm: body,
    ddd: 0,
    assets: [],
    layers: [
      {
        ddd: 0,
        ind: 1,
        ty: 4,
        nm: body,
        sr: 1,
        ks: {
          o: still(100),
          r: still(0),
          p: still([256, 256]),
          a: still([0, 0]),
          s: still([100, 100]),
          ...moves,
        },
        ao: 0,
        shapes: [...(hasFace ? face : []), group(paint, bodies[body])],
        ip: 0,
        op: length,
        st: 0,
        bm: 0,
      },
    ],
  });
}

/**
 * The bytes pass through the gzip stream, and the Response serves to gather its chunks into one
 * buffer.
 */
export async function compressed(text: string): Promise<Uint8Array> {
  const stream = new Blob([text]).stream().pipeThrough(new CompressionStream("gzip"));
  return new Uint8Array(await new Response(stream).arrayBuffer());
}
