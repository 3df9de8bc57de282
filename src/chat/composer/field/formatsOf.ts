import type { EntityType, PlainFormat } from "../text/ComposerEntity.ts";

const ofElements: readonly (readonly [elements: string, PlainFormat])[] = [
  ["b, strong, h1, h2, h3, h4, h5, h6, th", "textEntityTypeBold"],
  ["i, em", "textEntityTypeItalic"],
  ["u, ins", "textEntityTypeUnderline"],
  ["s, strike, del", "textEntityTypeStrikethrough"],
  ["code, kbd, samp, tt", "textEntityTypeCode"],
  ["blockquote", "textEntityTypeBlockQuote"],
];

/** What Telegram has of an element's formatting, and of that around it. */
export function formatsOf(element: HTMLElement, around: readonly EntityType[]): readonly EntityType[] {
  const has = (name: EntityType["@type"]) => formats.some((format) => format["@type"] === name);
  let formats = [...around];
  // Code has no other formatting in it.
  if (has("textEntityTypePre") || has("textEntityTypePreCode")) return around;
  if (element.matches("pre")) {
    const quotes = around.filter((format) => format["@type"] === "textEntityTypeBlockQuote");
    return [...quotes, blockCode(element)];
  }
  const set = (name: PlainFormat, isOn: boolean) => {
    if (!isOn) formats = formats.filter((format) => format["@type"] !== name);
    else if (!has(name)) formats.push({ "@type": name });
  };
  for (const [elements, name] of ofElements) if (element.matches(elements)) set(name, true);
  // Styles win over the element: a copied piece often begins with a `b` that isn't bold.
  const { fontWeight, fontStyle, textDecorationLine, textDecoration } = element.style;
  if (/^(bold|normal|\d)/.test(fontWeight))
    set("textEntityTypeBold", fontWeight.startsWith("bold") || Number(fontWeight) >= 600);
  if (/^(italic|oblique|normal)/.test(fontStyle)) set("textEntityTypeItalic", fontStyle !== "normal");
  const lines = textDecorationLine || textDecoration;
  if (lines.includes("underline")) set("textEntityTypeUnderline", true);
  if (lines.includes("line-through")) set("textEntityTypeStrikethrough", true);

  // As it was written: others would lead into this program.
  const url = element.matches("a") ? (element.getAttribute("href") ?? "").trim() : "";
  if (/^https?:\/\//i.test(url)) formats.push({ "@type": "textEntityTypeTextUrl", url });
  if (has("textEntityTypeTextUrl")) {
    // Links are underlined anyway, and Telegram would keep the code alone.
    set("textEntityTypeUnderline", false);
    set("textEntityTypeCode", false);
  }
  return formats;
}

function blockCode(element: HTMLElement): EntityType {
  const classes = `${element.className} ${element.querySelector("code")?.className ?? ""}`;
  const language = /\blang(?:uage)?-([\w+#.-]+)/.exec(classes)?.[1];
  return language ? { "@type": "textEntityTypePreCode", language } : { "@type": "textEntityTypePre" };
}
