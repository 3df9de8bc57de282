import { classNames } from "../../base/classNames.ts";
import styles from "./Hoverable.module.css";
import { Pressable, type PressableProps } from "./Pressable.tsx";

interface HoverableProps extends PressableProps {
  cornerRadius?: number;
}

/** A tap target that shows both the pointer over it and the press. */
export function Hoverable({ cornerRadius = 0, ...rest }: HoverableProps) {
  const style = { borderRadius: cornerRadius, ...rest.style };
  return <Pressable {...rest} className={classNames(styles.hoverable, rest.className)} style={style} />;
}
