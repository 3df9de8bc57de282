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
    <span
      className={className ? `${styles.icon} ${className}` : styles.icon}
      style={style}
      {...(label ? { role: "img", "aria-label": label } : { "aria-hidden": true })}
      // biome-ignore lint/performance/noDynamicNamespaceImportAccess: all that is listed there is used
      dangerouslySetInnerHTML={{ __html: glyphs[icon] }}
    />
  );
}
