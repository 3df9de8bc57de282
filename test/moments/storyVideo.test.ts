import { test } from "vitest";
import { FilmPage } from "../video/FilmPage.ts";

test("a story that the media keys pause stays paused, and goes on with its button", async () => {
  const film = await FilmPage.open({});
  const { page } = film;
  await page.locator("nav button", { hasText: "Moments" }).click();
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  await story.getByText("Low tide").waitFor();
  await page.keyboard.press("ArrowRight");
  await film.reach(0.2);
  await film.look((video) => video.pause());
  await story.getByRole("button", { name: "Play", exact: true }).click();
  await story.getByRole("button", { name: "Pause", exact: true }).waitFor();
  const at = await film.look((video) => video.currentTime);
  await film.reach(at + 0.2);
});
