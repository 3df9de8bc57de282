/** Marks a family of the web-font catalogue in stored settings: "google:Open Sans". */
const webPrefix = "google:";

export function encodeGoogleFontFamily(family: string): string {
  return webPrefix + family;
}

/** The web family that a stored text names, if it names one. */
export function decodeGoogleFontFamily(text: string): string | undefined {
  const trimmed = text.trim();
  return (trimmed.startsWith(webPrefix) && trimmed.slice(webPrefix.length).trim()) || undefined;
}

/** A stored family as people read it. */
export function displayStoredFontFamily(text: string): string {
  return decodeGoogleFontFamily(text) ?? text.trim();
}

/** The name under which a web family is registered, so that it never hides an installed one. */
export function runtimeFamilyOfWebFont(family: string): string {
  return family.replaceAll(" ", "");
}

export type AppMonospaceFontChoice =
  | "system"
  | "sfMono"
  | "menlo"
  | "monaco"
  | "courierNew"
  | "googleRobotoMono"
  | "googleSourceCodePro"
  | "googleJetBrainsMono"
  | "custom";

interface MonospaceFont {
  /** A string key or the family's own name. */
  readonly label: string;
  readonly fontFamily: string;
  readonly webFamily?: string;
}

function installed(family: string): MonospaceFont {
  return { label: family, fontFamily: family };
}

function web(family: string): MonospaceFont {
  return { label: family, fontFamily: runtimeFamilyOfWebFont(family), webFamily: family };
}

const monospaceFonts: Readonly<Record<AppMonospaceFontChoice, MonospaceFont>> = {
  system: { label: "themeSystemMonospace", fontFamily: "monospace" },
  sfMono: installed("SF Mono"),
  menlo: installed("Menlo"),
  monaco: installed("Monaco"),
  courierNew: installed("Courier New"),
  googleRobotoMono: web("Roboto Mono"),
  googleSourceCodePro: web("Source Code Pro"),
  googleJetBrainsMono: web("JetBrains Mono"),
  custom: { label: "Custom Font", fontFamily: "monospace" },
};

export const AppMonospaceFontChoice = {
  values: Object.keys(monospaceFonts) as AppMonospaceFontChoice[],
  fonts: monospaceFonts,
  byName: (name: string | undefined) =>
    AppMonospaceFontChoice.values.find((choice): choice is AppMonospaceFontChoice => choice === name),
};

/** Families that are taken from the web catalogue even when a chain holds their bare name. */
const knownWebFamilies = [
  "Inter",
  "Open Sans",
  "Lato",
  "Montserrat",
  "Poppins",
  "Nunito",
  "Raleway",
  "Source Sans 3",
  "Merriweather",
  "Playfair Display",
  "Noto Serif",
  "Klee One",
  "DotGothic16",
  "Stick",
  "M PLUS 1p",
  "Chocolate Classical Sans",
  "Noto Sans SC",
  "Noto Sans HK",
  "Noto Sans TC",
  "Noto Sans JP",
  "LXGW WenKai TC",
  "ZCOOL XiaoWei",
  "Roboto Mono",
  "Source Code Pro",
  "JetBrains Mono",
];

/** The web family that an entry of a font chain stands for; without one it is a plain family name. */
export function webFamilyOf(entry: string): string | undefined {
  return (
    decodeGoogleFontFamily(entry) ??
    knownWebFamilies.find((family) => family === entry || runtimeFamilyOfWebFont(family) === entry)
  );
}
