/*
 * Draws a face out of ovals, a box and strokes on a plain wall. The seed, together with a fixed
 * salt for each trait, picks the colours and decides on long hair, glasses and a beard. Parts are
 * laid from back to front, so their order matters, and places are given as fractions, so one seed
 * gives the same face at another size.
 */
import { chance, pick } from "../core/random.ts";
import { colour as c, mix, Picture } from "./Picture.ts";

const skins = ["#f6d5b8", "#eebd95", "#d79b6c", "#a76d44", "#74482c", "#fbe3cf"].map(c);
const hairs = ["#2a211d", "#5a3a26", "#8d5a2f", "#c99a4f", "#b9b4ad", "#a0432a", "#17171b"].map(c);
const clothes = ["#c8553d", "#3f7d8c", "#e0b25a", "#5c6f9c", "#7d5a83", "#4f8a5b", "#d98c9a"].map(c);
const walls = ["#a8d0db", "#f4c9a3", "#cdb7e0", "#bcd9ad", "#f1b6b6", "#e9dba6", "#9db4d6"].map(c);

/** A drawn face; each seed has its own. */
export function paintPortrait(seed: number, size: number): Picture {
  const p = new Picture(size, size);
  const r = (salt: number) => chance(seed, salt);
  const skin = pick(skins, seed, 1);
  const hair = pick(hairs, seed, 2);
  const cloth = pick(clothes, seed, 3);
  const wall = pick(walls, seed, 4);
  const isLong = r(5) > 0.5;
  p.sky([wall, mix(wall, c("#ffffff"), 0.35)]);
  // Long hair comes before neck and face, so that it hangs behind them.
  if (isLong) p.oval(0.5, 0.5, 0.25, 0.32, hair);
  p.oval(0.5, 1.04, 0.36, 0.3, cloth);
  p.box(0.435, 0.6, 0.13, 0.18, mix(skin, c("#7a3b22"), 0.15));
  p.oval(0.5, 0.45, 0.185, 0.225, skin);
  for (const side of [-1, 1]) {
    p.oval(0.5 + side * 0.185, 0.47, 0.028, 0.045, skin);
    p.oval(0.5 + side * 0.075, 0.455, 0.018, 0.022, c("#2b211e"));
    p.oval(0.5 + side * 0.115, 0.53, 0.035, 0.022, c("#e5796f"), 0.3);
    p.stroke([0.5 + side * 0.045, 0.405 + r(6) * 0.01], [0.5 + side * 0.11, 0.405], 0.012, hair);
  }
  p.oval(0.5, 0.5, 0.018, 0.026, mix(skin, c("#7a3b22"), 0.2));
  p.oval(0.5, 0.565, 0.06, 0.032, c("#b8473f"));
  // Skin laid slightly higher over the red oval leaves only its lower rim, a smile.
  p.oval(0.5, 0.55, 0.068, 0.028, skin);
  p.oval(0.5, 0.29, 0.2, 0.105, hair);
  p.oval(0.5 + (r(7) - 0.5) * 0.2, 0.31, 0.17, 0.07, hair);
  if (r(8) > 0.65) {
    for (const side of [-1, 1]) {
      // Forty dots around a circle make the rim of one glass.
      for (let i = 0; i < 40; i++) {
        const at = (i / 40) * 6.283;
        p.oval(
          0.5 + side * 0.078 + Math.cos(at) * 0.055,
          0.457 + Math.sin(at) * 0.048,
          0.007,
          0.007,
          c("#2f2b2a"),
        );
      }
    }
    p.stroke([0.475, 0.45], [0.525, 0.45], 0.009, c("#2f2b2a"));
  }
  if (!isLong && r(9) > 0.6) p.oval(0.5, 0.635, 0.12, 0.05, hair);
  return p;
}
