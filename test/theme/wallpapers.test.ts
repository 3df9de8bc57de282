import { expect, it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./wallpapersPage.tsx";

declare const handles: Handles;

it.each([
  ["phone", { width: 360, height: 740 }],
  ["tablet", { width: 1100, height: 800 }],
])("every text can be read over every wallpaper, in both themes (%s)", async (_, viewport) => {
  const page = await openPage({ viewport, reducedMotion: "reduce", hasBlur: true });
  await page.goto(pageAddress("test/theme/wallpapers.html"));
  const { wallpapers, surfaces } = await page.evaluate(() => handles);
  const faint: string[] = [];
  for (const wallpaper of wallpapers)
    for (const mode of ["light", "dark"] as const)
      for (const surface of surfaces) {
        await page.evaluate((shown) => handles.show(...shown), [wallpaper, mode, surface] as const);
        const picture = `data:image/png;base64,${(await page.screenshot()).toString("base64")}`;
        const worst = await page.evaluate((seen) => handles.measure(...seen), [picture, surface] as const);
        for (const [text, ratio] of Object.entries(worst))
          if (ratio < 4.5) faint.push(`${wallpaper} ${mode}, ${surface}: ${text} ${ratio.toFixed(2)}`);
      }
  expect(faint).toEqual([]);
});
