import { FrostedSurface, type FrostedSurfaceProps } from "./FrostedSurface.tsx";

interface FrostedFloatingBarProps
  extends Pick<FrostedSurfaceProps, "children" | "blur" | "height" | "className"> {
  /** Room around the bar. */
  outerPadding?: number | string;
}

/** A bar that floats over the content, clear of the edges. */
export function FrostedFloatingBar({ outerPadding = "0 12px 8px", ...rest }: FrostedFloatingBarProps) {
  return <FrostedSurface cornerRadius={30} border shadow style={{ margin: outerPadding }} {...rest} />;
}
