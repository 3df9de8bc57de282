export interface WebFontFace {
  readonly url: string;
  readonly weight: string;
  readonly style: "normal" | "italic";
}

/** The faces that the catalogue's style sheet names. Only whole fonts from secure addresses count. */
export function parseWebFontCss(css: string): WebFontFace[] {
  return [...css.matchAll(/@font-face\s*\{([^}]*)\}/g)].flatMap(([, body = ""]) => {
    const value = (property: string) => new RegExp(`${property}\\s*:\\s*([^;]+)`).exec(body)?.[1]?.trim();
    const url = /url\(\s*["']?(https:\/\/[^"')\s]+)["']?\s*\)/.exec(value("src") ?? "")?.[1];
    const weight = value("font-weight") ?? "400";
    if (!url || !/^[1-9]00$/.test(weight)) return [];
    return { url, weight, style: value("font-style") === "italic" ? "italic" : "normal" };
  });
}

/** "regular", "italic", "700", "700italic": how the cache names a face. */
export function variantOf(face: Pick<WebFontFace, "weight" | "style">): string {
  if (face.weight === "400") return face.style === "italic" ? "italic" : "regular";
  return face.weight + (face.style === "italic" ? "italic" : "");
}

export function faceOfVariant(variant: string): Pick<WebFontFace, "weight" | "style"> {
  return {
    weight: /^[1-9]00/.exec(variant)?.[0] ?? "400",
    style: variant.endsWith("italic") ? "italic" : "normal",
  };
}
