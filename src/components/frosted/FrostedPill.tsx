import { classNames } from "../../base/classNames.ts";
import styles from "./FrostedPill.module.css";
import { FrostedSurface, type FrostedSurfaceProps } from "./FrostedSurface.tsx";

interface FrostedPillProps
  extends Pick<FrostedSurfaceProps, "children" | "height" | "padding" | "accent" | "className" | "style"> {
  /** How its content lies. */
  direction?: "row" | "column";
}

export function FrostedPill({ direction = "row", className, ...rest }: FrostedPillProps) {
  return (
    <FrostedSurface
      blur="thin"
      cornerRadius={24}
      border
      className={classNames(styles.pill, direction === "column" && styles.column, className)}
      {...rest}
    />
  );
}
