import { twoDigits } from "../../../base/twoDigits.ts";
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

/** "1.5 KB", "10 MB". */
export function bytesText(bytes: number): string {
  const units = ["B", "KB", "MB", "GB"];
  let value = Math.max(0, Math.round(bytes));
  let unit = 0;
  for (; value >= 1024 && unit < units.length - 1; unit++) value /= 1024;
  return `${value.toFixed(unit > 0 && value < 10 ? 1 : 0)} ${units[unit]}`;
}

/** Size of the picture and speed, as in "1280x720 · 1x". */
export function pictureText({ isReady, size, session, speed }: VideoPlayer): string {
  const { width = 0, height = 0 } = isReady ? size : session;
  return `${width}x${height} · ${speedText(speed)}`;
}

/** How much of the file is here, as in "12 MB / 24 MB". */
export function downloadText({ progress }: VideoPlayer): string | undefined {
  return progress && `${bytesText(progress.downloadedSize)} / ${bytesText(progress.totalSize)}`;
}

/** "0 KB/s" while nothing was measured. */
export function rateText(bytesPerSecond: number): string {
  return `${bytesPerSecond > 0 ? bytesText(bytesPerSecond) : "0 KB"}/s`;
}
