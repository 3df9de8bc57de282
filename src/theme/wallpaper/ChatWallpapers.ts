import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { Brightness } from "../colors/AppColors.ts";
import type { Argb } from "../colors/argb.ts";

interface WallpaperColors {
  readonly gradient: readonly Argb[];
  /** Soft lights over the gradient. */
  readonly orbs: readonly Argb[];
}

/** A point of the picture, each side from 0 to 1. */
type Corner = readonly [x: number, y: number];

export interface ChatWallpaper extends Readonly<Record<Brightness, WallpaperColors>> {
  readonly id: string;
  readonly labelKey: TextKey;
  readonly from: Corner;
  readonly to: Corner;
  readonly stops: readonly number[];
}

const gradient: ChatWallpaper = {
  id: "gradient",
  labelKey: "wallpaperGradient",
  from: [0, 0],
  to: [1, 1],
  stops: [0, 0.35, 0.7, 1],
  light: {
    gradient: [0xffd6e6ff, 0xffe8d5ff, 0xffffd6e8, 0xffd6f5ff],
    orbs: [0x6680b8ff, 0x55c4a8ff, 0x55ffb0d0],
  },
  dark: {
    gradient: [0xff1a1a2e, 0xff16213e, 0xff0f3460, 0xff1a1a2e],
    orbs: [0x6640a0ff, 0x55a78bfa, 0x44ff8fab],
  },
};

const aurora: ChatWallpaper = {
  id: "aurora",
  labelKey: "wallpaperAurora",
  from: [0, 1],
  to: [1, 0],
  stops: [0, 0.5, 1],
  light: { gradient: [0xffe8fff5, 0xffe0f0ff, 0xfff3e8ff], orbs: [0x666ee7b7, 0x5560a5fa, 0x55c4b5fd] },
  dark: { gradient: [0xff0b1f1a, 0xff0d2137, 0xff1a1030], orbs: [0x664ade80, 0x553b82f6, 0x55a78bfa] },
};

const dusk: ChatWallpaper = {
  id: "dusk",
  labelKey: "wallpaperDusk",
  from: [0, 0],
  to: [0, 1],
  stops: [0, 0.5, 1],
  light: { gradient: [0xffffe0cc, 0xffe8d0f0, 0xffc5d0f0], orbs: [0x66ffab91, 0x55b39ddb, 0x559fa8da] },
  dark: { gradient: [0xff2d1b4e, 0xff1a1035, 0xff0d0b1a], orbs: [0x66ff8a65, 0x557e57c2, 0x443f51b5] },
};

const mist: ChatWallpaper = {
  id: "mist",
  labelKey: "wallpaperMist",
  from: [0, 0],
  to: [1, 1],
  stops: [0, 0.5, 1],
  light: { gradient: [0xfff0f4f8, 0xffdce6f0, 0xffc8d6e4], orbs: [0x55ffffff, 0x449bb0c9, 0x33a8bdd0] },
  dark: { gradient: [0xff14181e, 0xff1c222a, 0xff101418], orbs: [0x4490a4ae, 0x33445566, 0x337890a0] },
};

export const ChatWallpapers = {
  all: [gradient, aurora, dusk, mist],
  byId: (id: string): ChatWallpaper => ChatWallpapers.all.find((one) => one.id === id) ?? aurora,
};
