import type { themeParameters$Input, webAppOpenParameters$Input } from "../../protocol/generated/td.ts";
import { AppColors } from "../theme/colors/AppColors.ts";
import { type Argb, cssColor, rgb } from "../theme/colors/argb.ts";
import { brandShades } from "../theme/colors/brandShades.ts";
import { brightnessOfMode } from "../theme/colors/brightness.ts";
import type { ThemeController } from "../theme/ThemeController.ts";

type Theme = Pick<ThemeController, "mode" | "brandColor">;
type TdName = Exclude<keyof themeParameters$Input, "@type">;

/** The program's colours by TDLib's names, and by those that mini apps know. */
function colorsOf({ mode, brandColor }: Theme): readonly (readonly [TdName, string, Argb])[] {
  const brightness = brightnessOfMode(mode);
  const colors = AppColors[brightness];
  const brand = brandShades(brandColor, brightness);
  return [
    ["background_color", "bg_color", colors.background],
    ["secondary_background_color", "secondary_bg_color", colors.cardBackground],
    ["header_background_color", "header_bg_color", colors.headerBackground],
    ["bottom_bar_background_color", "bottom_bar_bg_color", colors.bottomBarBackground],
    ["section_background_color", "section_bg_color", colors.cardBackground],
    ["section_separator_color", "section_separator_color", colors.separator],
    ["text_color", "text_color", colors.label],
    ["accent_text_color", "accent_text_color", brand.text],
    ["section_header_text_color", "section_header_text_color", colors.secondaryLabel],
    ["subtitle_text_color", "subtitle_text_color", colors.secondaryLabel],
    ["destructive_text_color", "destructive_text_color", colors.tagRed],
    ["hint_color", "hint_color", colors.secondaryLabel],
    ["link_color", "link_color", colors.link],
    ["button_color", "button_color", brand.fill],
    ["button_text_color", "button_text_color", rgb(0xffffff)],
  ];
}

/** For every request that asks for the address of a mini app. */
export function miniAppOpenParameters(theme: Theme): webAppOpenParameters$Input {
  const colors = colorsOf(theme).map(([name, , color]) => [name, color & 0xffffff]);
  return { ...plainOpenParameters, theme: { "@type": "themeParameters", ...Object.fromEntries(colors) } };
}

export const plainOpenParameters: webAppOpenParameters$Input = {
  "@type": "webAppOpenParameters",
  application_name: "zelk",
  mode: { "@type": "webAppOpenModeFullSize" },
};

/** For the mini app itself. */
export function miniAppThemeParamsJs(theme: Theme): Readonly<Record<string, string>> {
  return Object.fromEntries(colorsOf(theme).map(([, name, color]) => [name, cssColor(rgb(color))]));
}
