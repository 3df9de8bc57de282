/*
 * Writes both colour tables and the name colours as custom properties and adds them to the
 * document once. An element takes its colours from the nearest data-theme above it.
 */
import { AppColors, type Brightness } from "./AppColors.ts";
import { cssColor } from "./argb.ts";
import { nameColorProperties } from "./nameColor.ts";

/** The colour tables as a style sheet: each role is a custom property below `[data-theme]`. */
export function colorRules(): string {
  return (["light", "dark"] satisfies Brightness[]).map(colorRule).join("\n");
}

function colorRule(brightness: Brightness): string {
  const properties = Object.entries(AppColors[brightness]).map(
    ([role, color]) => `  --color-${kebabCase(role)}: ${cssColor(color)};`,
  );
  // color-scheme lets the browser's own controls and scroll bars follow the theme.
  const all = [`  color-scheme: ${brightness};`, ...properties, ...nameColorProperties(brightness)];
  return `[data-theme="${brightness}"] {\n${all.join("\n")}\n}`;
}

function kebabCase(name: string): string {
  return name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
}

let installed = false;

export function installColorStyleSheet(): void {
  if (installed) return;
  installed = true;
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(colorRules());
  // Assigns a new list that keeps the sheets adopted before.
  document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet];
}
