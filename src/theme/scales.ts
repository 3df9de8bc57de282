const fontScaleRange = { min: 0.8, max: 1.4 };
const interfaceScaleRange = { min: 0.66, max: 1.5 };

interface Range {
  readonly min: number;
  readonly max: number;
}

function clamp(value: number, { min, max }: Range): number {
  return Math.min(max, Math.max(min, value));
}

export function clampFontScale(value: number): number {
  return clamp(value, fontScaleRange);
}

export function clampInterfaceScale(value: number): number {
  return clamp(value, interfaceScaleRange);
}
