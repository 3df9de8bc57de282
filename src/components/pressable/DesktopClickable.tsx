import { classNames } from "../../base/classNames.ts";
import styles from "./DesktopClickable.module.css";
import { Pressable, type PressableProps } from "./Pressable.tsx";

interface DesktopClickableProps extends PressableProps {
  cornerRadius?: number;
}

/** A tap target that answers to the mouse: it is tinted under the pointer, and takes right clicks. */
export function DesktopClickable({ cornerRadius = 0, ...rest }: DesktopClickableProps) {
  const className = classNames(styles.clickable, rest.className);
  return <Pressable {...rest} className={className} style={{ borderRadius: cornerRadius, ...rest.style }} />;
}
