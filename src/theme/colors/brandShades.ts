import type { Brightness } from "./AppColors.ts";
import { type Argb, cssColor, withOpacity } from "./argb.ts";
import { contrast, easilyRead, over, readable } from "./contrast.ts";
import { grounds, wallpaperGrounds, white } from "./grounds.ts";

const glassOpacity = 0.74;
/** Of the accent that `FrostedSurface` lays over its tint. */
const accentOpacity = 0.18;

/** The brand colour for each use, in a shade that can be read there. */
interface BrandShades {
  /** Text and icons. */
  readonly text: Argb;
  /** The same on glass that the brand colour tints. */
  readonly textOnAccent: Argb;
  /** Behind the white text of a button. */
  readonly fill: Argb;
  /** Behind the white text of a message. */
  readonly bubble: Argb;
  /** The same, and the wallpaper shines through where white text allows it. */
  readonly glass: Argb;
}

export function brandShades(brand: Argb, brightness: Brightness): BrandShades {
  const ground = grounds[brightness];
  const text = easilyRead(brand, ground);
  const bubble = easilyRead(brand, white);
  const glass = withOpacity(bubble, glassOpacity);
  // White text suffers from the brightest ground that shines through.
  const seen = over(glass, brightness === "light" ? white : wallpaperGrounds.dark);
  return {
    text,
    textOnAccent: easilyRead(text, over(withOpacity(text, accentOpacity), ground)),
    fill: readable(brand, white),
    bubble,
    glass: contrast(seen, white) >= 4.5 ? glass : bubble,
  };
}

/** For the root: `theme.css` picks those of the brightness in which an element is shown. */
export function brandProperties(brand: Argb): Record<string, string> {
  const { fill, bubble } = brandShades(brand, "light");
  const properties: Record<string, string> = {
    "--brand-fill": cssColor(fill),
    "--brand-bubble": cssColor(bubble),
  };
  for (const brightness of ["light", "dark"] as const) {
    const { text, textOnAccent, glass } = brandShades(brand, brightness);
    properties[`--brand-${brightness}`] = cssColor(text);
    properties[`--brand-on-accent-${brightness}`] = cssColor(textOnAccent);
    properties[`--brand-glass-${brightness}`] = cssColor(glass);
  }
  return properties;
}
