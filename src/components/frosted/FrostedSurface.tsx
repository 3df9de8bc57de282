import type { AriaRole, CSSProperties, ReactNode, Ref } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./FrostedSurface.module.css";

type GlassBlur = "thin" | "regular" | "thick";

export interface FrostedSurfaceProps {
  children?: ReactNode;
  blur?: GlassBlur;
  /** One radius, or a CSS value for each corner ("28px 28px 0 0"). */
  cornerRadius?: number | string;
  padding?: number | string;
  width?: number | string;
  height?: number | string;
  border?: boolean;
  shadow?: boolean;
  /** Instead of the glass tint. */
  tint?: string;
  /** Laid thinly over the tint, while there is blur. */
  accent?: string;
  role?: AriaRole;
  className?: string;
  style?: CSSProperties;
  ref?: Ref<HTMLDivElement>;
}

/** Frosted glass: what lies behind shines through, blurred. */
export function FrostedSurface(props: FrostedSurfaceProps) {
  const { blur = "regular", cornerRadius, padding, width, height, border = false, shadow = false } = props;
  const style: Record<string, unknown> = { borderRadius: cornerRadius, padding, width, height };
  if (props.tint) style["--surface-tint"] = props.tint;
  if (props.accent) style["--surface-accent"] = `rgb(from ${props.accent} r g b / 0.18)`;
  return (
    <div
      ref={props.ref}
      role={props.role}
      data-ground="glass"
      className={classNames(
        styles.surface,
        styles[blur],
        border && styles.bordered,
        shadow && styles.shadowed,
        props.className,
      )}
      style={{ ...(style as CSSProperties), ...props.style }}
    >
      {props.children}
    </div>
  );
}
