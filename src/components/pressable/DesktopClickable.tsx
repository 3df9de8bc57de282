import type { CSSProperties } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./DesktopClickable.module.css";
import { Pressable, type PressableProps } from "./Pressable.tsx";

interface DesktopClickableProps extends PressableProps {
  cornerRadius?: number;
  /** Instead of the usual tint under the mouse. */
  hoverColor?: string;
}

/** A tap target that answers to the mouse: it is tinted under the pointer, and takes right clicks. */
export function DesktopClickable({ cornerRadius = 0, hoverColor, ...rest }: DesktopClickableProps) {
  const style = { borderRadius: cornerRadius, "--hover-fill": hoverColor, ...rest.style } as CSSProperties;
  return <Pressable {...rest} className={classNames(styles.clickable, rest.className)} style={style} />;
}
