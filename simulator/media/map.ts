import { chance } from "../core/random.ts";
import { jpegFile } from "./bytes.ts";
import { colour as c, Picture } from "./Picture.ts";

/** Streets, a park and some water: a map of nowhere that is the same for each place. */
export function paintMap(latitude: number, longitude: number, width: number, height: number): Picture {
  const p = new Picture(width, height);
  const seed = Math.round(latitude * 1000) * 31 + Math.round(longitude * 1000);
  const r = (salt: number) => chance(seed, salt);
  p.sky([c("#f2efe9")]);
  p.below((x) => 0.78 + Math.sin(x * 2 + r(1) * 6) * 0.08, c("#aad3df"));
  p.oval(r(2) * p.span, r(3) * 0.5, 0.22, 0.16, c("#c8e6b4"), 1, r(4));
  for (let i = 0; i < 9; i++) {
    const tilt = (r(5) - 0.5) * 0.5;
    const at = (i / 8) * p.span;
    p.stroke(
      [at - tilt, -0.1],
      [at + tilt, 0.85],
      i % 4 === 0 ? 0.035 : 0.016,
      i % 4 === 0 ? c("#fcd6a4") : c("#ffffff"),
    );
    p.stroke([-0.1, (i / 9) * 0.8 + tilt / 2], [p.span + 0.1, (i / 9) * 0.8 - tilt / 2], 0.014, c("#ffffff"));
  }
  return p;
}

/** One square of a map that can be moved: its streets go on in the next one, which looks the same. */
export function mapTile(): Uint8Array {
  const p = new Picture(256, 256);
  p.sky([c("#f2efe9")]);
  p.oval(0.68, 0.3, 0.16, 0.14, c("#c8e6b4"));
  p.oval(0.3, 0.78, 0.13, 0.09, c("#aad3df"));
  for (const at of [0.1, 0.45, 0.9]) {
    const [width, paint] = at === 0.45 ? [0.06, c("#fcd6a4")] : [0.03, c("#ffffff")];
    p.stroke([at, -0.1], [at, 1.1], width, paint);
    p.stroke([-0.1, at + 0.08], [1.1, at + 0.08], width, paint);
  }
  return jpegFile(p);
}
