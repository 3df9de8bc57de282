import { useEffect, useState } from "react";
import { decodeGoogleFontFamily } from "../../../theme/fonts/fontFamilies.ts";
import { useThemeController } from "../../../theme/useTheme.ts";
import { previewFamily } from "../previewFamily.ts";

/** Rows that fly past never load their font. */
const settledMs = 120;

/**
 * What to draw texts with in the font that a stored family names: the program's own first, and the font once they
 * have stayed in view for a moment.
 */
export function usePreviewFont(font: string | undefined): string {
  const { webFonts } = useThemeController();
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    if (!font) return;
    const timer = setTimeout(() => {
      const webFamily = decodeGoogleFontFamily(font);
      if (webFamily && webFonts.has(webFamily)) webFonts.use(webFamily);
      setSettled(font);
    }, settledMs);
    return () => clearTimeout(timer);
  }, [font, webFonts]);
  return previewFamily(settled === font ? font : undefined);
}
