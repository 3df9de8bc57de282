import type { CSSProperties, ReactNode } from "react";

interface AvatarClipProps {
  size: number;
  /** Groups and channels, unless they are set to be round. */
  isSquare?: boolean;
  children: ReactNode;
}

export function avatarRadius(size: number, isSquare: boolean): number {
  return isSquare ? 0.3 * size : size / 2;
}

/** Gives a picture the shape of an avatar. */
export function AvatarClip({ size, isSquare = false, children }: AvatarClipProps) {
  const style: CSSProperties = {
    display: "block",
    flex: "none",
    width: size,
    height: size,
    overflow: "clip",
    borderRadius: avatarRadius(size, isSquare),
  };
  return <span style={style}>{children}</span>;
}
