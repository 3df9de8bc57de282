import { useMemo } from "react";
import { encode } from "uqr";

/** The marks in three corners, by which scanners find a code. */
const markSize = 7;
/** Of the code's side: so much of its middle can be covered, and every scanner still reads the rest. */
const middle = 0.25;
/** From the lower right corner to the centre of the mark by which scanners straighten a code. */
const smallMark = 6.5;

/** A text as a QR code of dots that leaves room for a picture in its middle. It needs a light ground. */
export function RoundQrCode({ content, size, label }: { content: string; size: number; label: string }) {
  const { side, dots } = useMemo(() => drawDots(content), [content]);
  const near = markSize / 2;
  const far = side - near;
  return (
    <svg role="img" aria-label={label} width={size} height={size} viewBox={`0 0 ${side} ${side}`}>
      <path d={dots} stroke="currentColor" strokeWidth={1} strokeLinecap="round" />
      <Mark x={near} y={near} radius={3} core={1.5} />
      <Mark x={far} y={near} radius={3} core={1.5} />
      <Mark x={near} y={far} radius={3} core={1.5} />
      {hasSmallMark(side) && <Mark x={side - smallMark} y={side - smallMark} radius={2} core={0.6} />}
    </svg>
  );
}

function Mark({ x, y, radius, core }: { x: number; y: number; radius: number; core: number }) {
  return (
    <>
      <circle cx={x} cy={y} r={radius} fill="none" stroke="currentColor" strokeWidth={1} />
      <circle cx={x} cy={y} r={core} fill="currentColor" />
    </>
  );
}

/** The smallest codes have none. */
const hasSmallMark = (side: number) => side > 21;

function drawDots(content: string) {
  const { data, size: side } = encode(content, { ecc: "H", border: 0 });
  const isInMark = (x: number, y: number) => {
    const isLeft = x < markSize;
    const isTop = y < markSize;
    if (isLeft || isTop) return (isLeft || x >= side - markSize) && (isTop || y >= side - markSize);
    const isNear = (module: number) => Math.abs(module + 0.5 - (side - smallMark)) <= 2;
    return hasSmallMark(side) && isNear(x) && isNear(y);
  };
  const isCovered = (x: number, y: number) =>
    Math.hypot(x + 0.5 - side / 2, y + 0.5 - side / 2) < (middle * side) / 2;
  const dots = data.flatMap((row, y) =>
    row.map((isDark, x) => (isDark && !isInMark(x, y) && !isCovered(x, y) ? `M${x + 0.5} ${y + 0.5}h0` : "")),
  );
  return { side, dots: dots.join("") };
}
