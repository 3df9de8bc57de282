import { platform } from "../../platform/Platform.ts";

/** From this level of the platform on, decoding transparent video is not dependable. */
const firstUnfitLevel = 34;

let decision: Promise<boolean> | undefined;

/** Decided once for all video stickers; those of a machine that doesn't tell its level stand still. */
export function canDecodeVideoStickers(): Promise<boolean> {
  decision ??= platform()
    .channels["zelk/app_info"].info()
    .then(
      ({ sdkInt }) => sdkInt < firstUnfitLevel,
      () => false,
    );
  return decision;
}
