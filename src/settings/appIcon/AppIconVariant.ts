/*
 * Lists the icons the user can choose from and turns stored or reported keys back into them. The
 * interface and the constant share one name, so importers get the type and its values together.
 */
import type { AppIconPicture } from "../../components/icons/appIconPictures.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

/** One look of the program's icon. */
export interface AppIconVariant {
  /** Names it in storage, and among the pictures. */
  readonly key: AppIconPicture;
  readonly labelKey: TextKey;
  readonly colors: readonly [string, string];
}

/**
 * The satisfies clause checks every entry against the interface, while as const keeps the exact
 * keys and colours in the type.
 */
const variants = {
  defaultIcon: { key: "default", labelKey: "appIconDefault", colors: ["#ff8f6e", "#7c76f7"] },
  white: { key: "white", labelKey: "appIconWhite", colors: ["#ffffff", "#eaf2ff"] },
  blue: { key: "blue", labelKey: "appIconBlueGradient", colors: ["#1db5ff", "#224bff"] },
  purple: { key: "purple", labelKey: "appIconPurpleGradient", colors: ["#f76aff", "#4d31c9"] },
  pixel: { key: "pixel", labelKey: "appIconPixel", colors: ["#1a2034", "#11b0d4"] },
} as const satisfies Record<string, AppIconVariant>;

const all: readonly AppIconVariant[] = Object.values(variants);

export const AppIconVariant = {
  ...variants,
  values: all,
  // Takes any value, so a missing or outdated key needs no check beforehand: "pixel" gives the
  // pixel variant, undefined the default one.
  fromKey: (key: unknown): AppIconVariant =>
    all.find((variant) => variant.key === key) ?? variants.defaultIcon,
};
