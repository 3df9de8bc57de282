import { platform } from "../../platform/Platform.ts";

/** From this level of the platform on, decoding transparent video is not dependable. */
const firstUnfitLevel = 34;

let decision: Promise<boolean> | undefined;

/** Decided once for all video stickers; those of a machine that doesn't tell its level stand still. */
export function canDecodeVideoStickers(): Promise<boolean> {
  decision ??= platformLevel().then(
    (level) => level < firstUnfitLevel,
    () => false,
  );
  return decision;
}

async function platformLevel(): Promise<number> {
  const info = await platform().channels.invoke("zelk/app_info", "info");
  const level = (info as { sdkInt?: unknown } | null)?.sdkInt;
  return typeof level === "number" && Number.isInteger(level) ? level : Number.POSITIVE_INFINITY;
}
