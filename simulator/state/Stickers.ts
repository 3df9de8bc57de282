import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { refuse } from "../core/requests.ts";
import { type AnimationPlan, animationJson, compressed } from "../media/animations.ts";
import { colour } from "../media/Picture.ts";
import type { Files } from "./Files.ts";
import { sampleFile } from "./sampleFile.ts";

/** The name of a sample, or how the simulator draws it itself. */
type Drawing = string | AnimationPlan;

interface SetPlan {
  readonly name: string;
  readonly title: string;
  readonly type?: td.StickerType["@type"];
  readonly isInstalled?: boolean;
  readonly stickers: readonly (readonly [emoji: string, drawing: Drawing])[];
}

const plan = (
  body: AnimationPlan["body"],
  motion: AnimationPlan["motion"],
  paint: string,
  hasFace = true,
): AnimationPlan => ({ body, motion, paint: colour(paint), hasFace });

const sets: readonly SetPlan[] = [
  {
    name: "RoundFellows",
    title: "Round Fellows",
    isInstalled: true,
    stickers: [
      ["👋", "wave.webp"],
      ["🙏", "thanks.webp"],
      ["👍", "thumbs.webp"],
      ["🎉", "party.webp"],
      ["🤦", "facepalm.webp"],
      ["🙂", "hello.webp"],
    ],
  },
  {
    name: "JollyShapes",
    title: "Jolly Shapes",
    isInstalled: true,
    stickers: [
      ["❤️", plan("heart", "beat", "#ff4d5e")],
      ["⭐", plan("star", "sway", "#ffc531")],
      ["🔥", plan("flame", "sway", "#ff7a2f")],
      ["😀", plan("ball", "hop", "#ffcf3f")],
      ["💙", plan("heart", "hop", "#4d8dff")],
      ["🌟", plan("star", "spin", "#ff9d3f", false)],
      ["🟢", plan("ball", "hop", "#57c47a")],
      ["💜", plan("heart", "sway", "#a06cff")],
    ],
  },
  { name: "DancingFellows", title: "Dancing Fellows", isInstalled: true, stickers: [["💃", "dance.webm"]] },
  {
    name: "QuietShapes",
    title: "Quiet Shapes",
    stickers: [
      ["🤍", plan("heart", "beat", "#b8c4d6")],
      ["🌑", plan("ball", "sway", "#6a7486")],
    ],
  },
  {
    name: "TinySigns",
    title: "Tiny Signs",
    type: "stickerTypeCustomEmoji",
    isInstalled: true,
    stickers: [
      ["❤️", plan("heart", "beat", "#ff4d5e", false)],
      ["⭐", plan("star", "spin", "#ffc531", false)],
      ["🔥", plan("flame", "sway", "#ff7a2f", false)],
      ["🙂", plan("ball", "hop", "#ffcf3f")],
      ["💚", plan("heart", "sway", "#43b86c", false)],
      ["💙", plan("heart", "hop", "#4d8dff", false)],
    ],
  },
];

/** Emoji that move when they are sent alone. */
const animatedEmoji: Readonly<Record<string, AnimationPlan>> = {
  "❤": plan("heart", "beat", "#ff3347", false),
  "🔥": plan("flame", "sway", "#ff7a2f", false),
  "⭐": plan("star", "spin", "#ffc531", false),
  "😀": plan("ball", "hop", "#ffcf3f"),
  "🎉": plan("star", "hop", "#a06cff", false),
  "👍": plan("ball", "beat", "#ffcf3f"),
};

const firstSetId = 4_611_686_018_427_380_000n;
const firstStickerId = 5_368_324_170_671_200_000n;

const formats: Readonly<Record<string, td.StickerFormat["@type"]>> = {
  webp: "stickerFormatWebp",
  webm: "stickerFormatWebm",
  tgs: "stickerFormatTgs",
};

/** The sticker sets that exist, and the account's own choice among them. */
export class Stickers {
  readonly sets = new Map<string, td.stickerSet>();
  private readonly loaded = new Set<string>();
  private readonly byId = new Map<string, td.sticker>();
  private readonly animated = new Map<string, td.sticker>();
  /** Ids of stickers, the newest first. */
  recent: string[] = [];
  favorite: string[] = [];
  savedAnimations: td.animation[] = [];

  constructor(private readonly files: Files) {
    for (const set of sets) this.add(set);
    const [first, second] = this.ofType("stickerTypeRegular");
    this.recent = [...(second?.stickers ?? []), ...(first?.stickers ?? [])].slice(0, 6).map(({ id }) => id);
    this.favorite = (first?.stickers ?? []).slice(0, 2).map(({ id }) => id);
  }

  /** A set of many stickers, all different. */
  addCrowd(count: number, title = "Crowd"): void {
    const bodies = ["heart", "star", "flame", "ball"] as const;
    const motions = ["hop", "sway", "beat", "spin"] as const;
    const stickers = Array.from({ length: count }, (_, index): readonly [string, Drawing] => {
      const paint = [(index * 37) % 256, (index * 91) % 256, 90] as const;
      const [body, motion] = [bodies[index % 4]!, motions[(index >> 2) % 4]!];
      return ["🙂", { body, motion, paint, hasFace: index % 2 === 0 }];
    });
    const crowd = this.add({ name: title, title, isInstalled: true, stickers });
    this.recent = [...crowd.stickers.map(({ id }) => id), ...this.recent].slice(0, 200);
  }

  private add(set: SetPlan): td.stickerSet {
    const index = this.sets.size;
    const id = String(firstSetId + BigInt(index) * 7n);
    const type = set.type ?? "stickerTypeRegular";
    const stickers = set.stickers.map(([emoji, drawing], place) =>
      this.sticker(
        `${set.name}-${place}`,
        String(firstStickerId + BigInt(index * 10_000 + place)),
        id,
        emoji,
        drawing,
        type,
      ),
    );
    const all = make<td.stickerSet>({
      "@type": "stickerSet",
      id,
      title: set.title,
      name: set.name,
      is_installed: set.isInstalled ?? false,
      sticker_type: { "@type": type },
      is_viewed: true,
      stickers,
      emojis: stickers.map(({ emoji }) => ({ "@type": "emojis", emojis: [emoji] })),
    });
    this.sets.set(id, all);
    return all;
  }

  private sticker(
    key: string,
    id: string,
    set_id: string,
    emoji: string,
    drawing: Drawing,
    type: td.StickerType["@type"],
  ): td.sticker {
    const file =
      typeof drawing === "string" ? sampleFile(this.files, `stickers/${drawing}`) : this.drawn(key, drawing);
    const extension = typeof drawing === "string" ? (drawing.split(".")[1] as string) : "tgs";
    const isEmoji = type === "stickerTypeCustomEmoji";
    const sticker: td.sticker = {
      "@type": "sticker",
      id,
      set_id,
      width: isEmoji ? 100 : 512,
      height: isEmoji ? 100 : 512,
      emoji,
      format: { "@type": formats[extension] ?? "stickerFormatWebp" },
      full_type: isEmoji
        ? { "@type": "stickerFullTypeCustomEmoji", custom_emoji_id: id, needs_repainting: false }
        : { "@type": "stickerFullTypeRegular" },
      sticker: file,
    };
    this.byId.set(id, sticker);
    return sticker;
  }

  private drawn(key: string, plan: AnimationPlan): td.file {
    const text = animationJson(plan);
    return this.files.add({
      key: `sticker:${key}`,
      folder: "stickers",
      name: `${key}.tgs`,
      size: Math.round(text.length / 3.2),
      bytes: () => compressed(text),
    });
  }

  ofType(type: td.StickerType["@type"]): td.stickerSet[] {
    return [...this.sets.values()].filter((set) => set.sticker_type["@type"] === type);
  }

  set(id: string): td.stickerSet {
    return this.sets.get(id) ?? refuse(400, "STICKERSET_INVALID");
  }

  load(id: string): td.stickerSet {
    const set = this.set(id);
    this.loaded.add(id);
    return set;
  }

  /** TDLib knows the stickers of an installed set only once it was asked for them. */
  installed(type: td.StickerType["@type"]): td.stickerSetInfo[] {
    return this.ofType(type)
      .filter((set) => set.is_installed)
      .map((set) => (this.loaded.has(set.id) ? infoOf(set) : { ...infoOf(set), covers: [] }));
  }

  find(id: string): td.sticker | undefined {
    return this.byId.get(id);
  }

  byFile(fileId: number): td.sticker | undefined {
    for (const sticker of this.byId.values()) if (sticker.sticker.id === fileId) return sticker;
    return undefined;
  }

  use(id: string): void {
    this.recent = [id, ...this.recent.filter((other) => other !== id)].slice(0, 20);
  }

  /** A sticker by its mood's name in the demo's texts, or by emoji. */
  named(name: string): td.sticker {
    const all = [...this.byId.values()];
    const found = all.find(({ sticker, emoji }) => emoji === name || sticker.remote.id.includes(name));
    return found ?? (all[0] as td.sticker);
  }

  animatedEmoji(emoji: string): td.animatedEmoji | undefined {
    const key = emoji.replace("\ufe0f", "");
    const drawing = animatedEmoji[key];
    if (!drawing) return undefined;
    let sticker = this.animated.get(key);
    if (!sticker) {
      const id = String(firstStickerId + 50_000_000n + BigInt(this.animated.size));
      sticker = this.sticker(`emoji-${key}`, id, "0", emoji, drawing, "stickerTypeRegular");
      this.animated.set(key, sticker);
    }
    return {
      "@type": "animatedEmoji",
      sticker,
      sticker_width: 512,
      sticker_height: 512,
      fitzpatrick_type: 0,
    };
  }
}

function infoOf(set: td.stickerSet): td.stickerSetInfo {
  const { stickers, emojis: _, ...rest } = set;
  return { ...rest, "@type": "stickerSetInfo", size: stickers.length, covers: stickers.slice(0, 5) };
}
