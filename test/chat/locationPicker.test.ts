import { expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

it("a place is chosen by keyboard too, without a network, and beyond the edge of the map", async () => {
  const page = await openTestPage("test/chat/screen.html", { viewport: { width: 390, height: 800 } });
  const chosen = page.evaluate(() => handles.pickLocation());
  await page.getByText("Couldn’t load the full map").waitFor();
  await page.getByText("Couldn’t find the address").waitFor();
  await page.getByRole("button", { name: "My location" }).click();
  await page.getByText("Zelk isn’t allowed to know your location").waitFor();
  await page.getByRole("application").focus();
  for (let time = 0; time < 3; time++) {
    await page.keyboard.press("ArrowRight");
    await page.waitForTimeout(400);
  }
  await page.getByRole("button", { name: "Send" }).dblclick();
  const { latitude, longitude } = (await chosen)!;
  expect(latitude).toBeCloseTo(50, 4);
  expect(longitude).toBeGreaterThan(-180);
  expect(longitude).toBeLessThan(-179.9);
});

it("a map may be closed in the middle of zooming", async () => {
  const page = await openTestPage("test/chat/screen.html", { viewport: { width: 390, height: 800 } });
  const errors: string[] = [];
  page.on("pageerror", ({ message }) => errors.push(message));
  const map = page.getByRole("application");
  const zooms = [
    () => page.mouse.wheel(0, -300),
    () => map.press("+"),
    async () => {
      // It lasts a quarter of a second.
      const isZooming = page.waitForFunction(() => document.querySelector(".leaflet-zoom-anim"));
      await Promise.all([isZooming, map.press("+")]);
    },
  ];
  for (const zoom of zooms) {
    const chosen = page.evaluate(() => handles.pickLocation());
    // When something else fails first, nobody would hear of this one.
    chosen.catch(() => {});
    await map.hover();
    await zoom();
    await page.keyboard.press("Escape");
    await chosen;
    await map.waitFor({ state: "detached" });
    await page.waitForTimeout(400);
  }
  expect(errors).toEqual([]);
});
