import type { CSSProperties } from "react";
import styles from "./AppIcon.module.css";
import * as glyphs from "./glyphs.ts";

/** What an icon shows, or stands for. Solid forms end in "Solid". */
export type AppIconName = keyof typeof glyphs;

interface AppIconProps {
  icon: AppIconName;
  /** In layout pixels; as large as the text around it when absent. */
  size?: number;
  /** Any CSS colour; that of the text around it when absent. */
  color?: string;
  /** Only for an icon that says something on its own; others are hidden from screen readers. */
  label?: string;
  className?: string;
}

export function AppIcon({ icon, size, color, label, className }: AppIconProps) {
  const style: CSSProperties = { width: size, height: size, color };
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: its label says what it is
    <svg
      viewBox="0 0 256 256"
      fill="currentColor"
      className={className ? `${styles.icon} ${className}` : styles.icon}
      style={style}
      {...(label ? { role: "img", "aria-label": label } : { "aria-hidden": true })}
    >
      <path d={outlineOf(icon)} />
    </svg>
  );
}

/** Each file has one path. As text the browser would have to read it anew for every icon that it draws. */
function outlineOf(icon: AppIconName): string {
  // biome-ignore lint/performance/noDynamicNamespaceImportAccess: all that is listed there is used
  const drawing = glyphs[icon];
  return drawing.slice(drawing.indexOf(' d="') + 4, drawing.lastIndexOf('"'));
}
