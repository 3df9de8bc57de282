import { twoDigits } from "../../../base/twoDigits.ts";
import { sizeIn } from "../../../l10n/sizeIn.ts";
import { sizeText } from "../../../l10n/sizeText.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";

/** "01:05", and "1:02:05" from an hour on. */
export function timeText(seconds: number): string {
  const whole = Math.floor(seconds);
  const hours = Math.floor(whole / 3600);
  const rest = `${twoDigits(Math.floor(whole / 60) % 60)}:${twoDigits(whole % 60)}`;
  return hours > 0 ? `${hours}:${rest}` : rest;
}

export function speedText(speed: number): string {
  return `${speed}x`;
}

/** Size of the picture and speed, as in "1280x720 · 1x". */
export function pictureText({ isReady, size, session, speed }: VideoPlayer): string {
  const { width = 0, height = 0 } = isReady ? size : session;
  return `${width}x${height} · ${speedText(speed)}`;
}

/** How much of the file is here, as in "12 MB / 24 MB". */
export function downloadText({ progress }: VideoPlayer): string | undefined {
  return progress && `${sizeText(progress.downloadedSize)} / ${sizeText(progress.totalSize)}`;
}

/** "0 KB/s" while nothing was measured. */
export function rateText(bytesPerSecond: number): string {
  return `${bytesPerSecond > 0 ? sizeText(bytesPerSecond) : sizeIn(1, 0, 0)}/s`;
}
