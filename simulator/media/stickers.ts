/*
 * Paints one frame of a sticker figure onto a square picture and hands it back. Places and sizes
 * are given as fractions of the side, so `size` matters only to the new `Picture`. Larger y lies
 * lower, and what is painted later covers what came before: shadow, arms and feet, then body, face
 * and the extras of a mood.
 */
import { colour as c, mix, Picture } from "./Picture.ts";

/** A round little figure; `mood` sets its face, `time` from 0 to 1 moves it. */
export function paintBlob(mood: string, size: number, time = 0): Picture {
  const p = new Picture(size, size, false);
  // One full sine wave, so time 0 and time 1 give the same pose and a loop of frames closes
  // without a jump.
  const swing = Math.sin(time * Math.PI * 2);
  const body =
    { wave: c("#ffb443"), thanks: c("#ff7d7d"), thumbs: c("#5cb8ff"), party: c("#a47bff") }[mood] ??
    c("#62c98b");
  const dark = mix(body, c("#2b1a33"), 0.45);
  const y = 0.56 - Math.abs(swing) * 0.03;
  p.oval(0.5, 0.93, 0.26, 0.035, c("#000000"), 0.15);
  for (const side of [-1, 1]) {
    // A negative lift raises the hand. For "wave" at time 0.25, swing is 1 and the right hand
    // stands 0.25 above the shoulder.
    const lift = mood === "party" || (mood === "wave" && side === 1) ? -0.2 - swing * 0.05 : 0.08;
    p.stroke([0.5 + side * 0.24, y + 0.05], [0.5 + side * 0.42, y + 0.05 + lift], 0.06, body);
    p.oval(0.5 + side * 0.42, y + 0.05 + lift, 0.05, 0.05, body);
    p.oval(0.5 + side * 0.11, 0.9, 0.075, 0.04, dark);
  }
  p.oval(0.5, y, 0.31, 0.33, body);
  p.oval(0.42, y - 0.16, 0.1, 0.06, c("#ffffff"), 0.35, -0.5);
  for (const side of [-1, 1]) {
    p.oval(0.5 + side * 0.11, y - 0.04, 0.035, 0.045, c("#2a2130"));
    p.oval(0.51 + side * 0.11, y - 0.055, 0.012, 0.014, c("#ffffff"));
    p.oval(0.5 + side * 0.19, y + 0.05, 0.04, 0.025, c("#ff5d6c"), 0.45);
  }
  p.oval(0.5, y + 0.07, 0.08, 0.06, c("#6e2233"));
  // Body colour over the upper part of the dark mouth leaves a smile, so this has to follow the
  // line before.
  p.oval(0.5, y + 0.035, 0.085, 0.035, body);
  if (mood === "party") {
    p.shape(
      [
        [0.36, y - 0.27],
        [0.62, y - 0.29],
        [0.47, y - 0.53],
      ],
      c("#ffd84d"),
    );
    for (let i = 0; i < 14; i++) {
      // Wraps at 1: piece 7 at time 0.75 comes to 1.25 and is painted at 0.25, near the top again.
      const at = (i / 14 + time) % 1;
      const paint = [c("#ff5d6c"), c("#5cb8ff"), c("#62c98b"), c("#ffd84d")][i % 4] ?? dark;
      p.oval(0.08 + ((i * 0.37) % 0.86), at * 0.9 + 0.03, 0.014, 0.02, paint, 1, i);
    }
  }
  if (mood === "thanks") {
    for (const side of [-1, 1]) p.oval(0.5 + side * 0.045, y + 0.2, 0.055, 0.055, c("#ffe1e1"));
    p.shape(
      [
        [0.405, y + 0.225],
        [0.595, y + 0.225],
        [0.5, y + 0.33],
      ],
      c("#ffe1e1"),
    );
  }
  if (mood === "thumbs") {
    p.oval(0.8, y - 0.02, 0.09, 0.08, mix(body, c("#ffffff"), 0.35));
    p.oval(0.79, y - 0.13, 0.035, 0.09, mix(body, c("#ffffff"), 0.35));
  }
  if (mood === "facepalm") {
    p.stroke([0.76, y + 0.18], [0.56, y - 0.03], 0.09, dark);
    p.oval(0.54, y - 0.05, 0.13, 0.09, dark);
  }
  return p;
}
