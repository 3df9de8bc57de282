import { FrostedSurface, type FrostedSurfaceProps } from "./FrostedSurface.tsx";

interface FrostedCardProps
  extends Pick<FrostedSurfaceProps, "children" | "cornerRadius" | "shadow" | "className"> {
  /** Room around the card. */
  outerPadding?: number | string;
}

export function FrostedCard({ cornerRadius = 22, outerPadding, ...rest }: FrostedCardProps) {
  return (
    <FrostedSurface
      blur="regular"
      cornerRadius={cornerRadius}
      border
      style={{ margin: outerPadding }}
      {...rest}
    />
  );
}
