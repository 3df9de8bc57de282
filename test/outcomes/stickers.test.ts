import type { Locator } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { type AnimationPlan, animationJson, compressed } from "../../simulator/media/animations.ts";
import { colour } from "../../simulator/media/Picture.ts";
import { sample } from "../../simulator/media/sample.ts";
import { addStickerSet } from "../telegram/methods/stickers.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Painter } from "./Painter.ts";

const painter = new Painter();

const still = async (emoji: string, name: string) => ({
  emoji,
  bytes: await sample(`stickers/${name}.webp`).read(),
  type: "image/webp" as const,
});
const moving = async (emoji: string, body: AnimationPlan["body"], paint: string) => ({
  emoji,
  bytes: await compressed(animationJson({ body, motion: "hop", paint: colour(paint), hasFace: false })),
  type: "application/x-tgsticker" as const,
});

describeOutcomes("stickers", ({ ana, ben, chat, write }) => {
  const { account } = ana;
  beforeAll(async () => {
    const fellows = [
      await still("👋", "wave"),
      await still("🙏", "thanks"),
      await moving("🟢", "ball", "#00ff00"),
    ];
    addStickerSet(account, { title: "Round Fellows", name: "RoundFellows" }, fellows);
    const signs = [await moving("⭐", "star", "#ffff00"), await moving("🔥", "flame", "#ff0000")];
    addStickerSet(account, { title: "Tiny Signs", name: "TinySigns", isEmoji: true }, signs);
    // The library looks there for emoji that move.
    const name = "inputStickerSetAnimatedEmoji";
    addStickerSet(account, { title: "Animated Emoji", name }, [await moving("🥳", "heart", "#ff0000")]);
    write(chat, "See https://t.me/addstickers/RoundFellows and https://t.me/addemoji/TinySigns");
  });
  beforeEach(async () => {
    await Promise.all([ana.user.open("Ben Bauer"), ben.user.open("Ana Lima")]);
  });

  const press = (name: string | RegExp) =>
    ana.user.page.getByRole("button", { name, exact: true }).last().click();
  const openPanel = (name: string) => ana.user.page.getByTitle(name, { exact: true }).last().click();

  /** Adds the set that a link in the chat leads to. */
  async function add(link: RegExp) {
    await ana.user.bubble("See https").getByRole("link", { name: link }).click();
    await press("Add");
    await ana.user.page.getByRole("button", { name: "Remove", exact: true }).waitFor();
    await press("Back");
  }

  /** What is seen in the middle of a sticker, or of something else. */
  const middleOf = async (place: Locator) =>
    (await painter.look(await place.screenshot(), [0.5, 0.5])).colors[0];

  it("of a set that was added can be sent, and the last ones are at hand", async () => {
    await add(/addstickers/);
    const { page } = ben.user;
    for (const emoji of ["🟢", "👋"]) {
      await openPanel("Sticker");
      await press("Round Fellows");
      await press(emoji);
      await ben.user.bubbles.and(page.getByLabel(`[Sticker ${emoji}]`)).waitFor();
    }
    await openPanel("Sticker");
    await press("Recent");
    const shown = ana.user.page.getByRole("button", { name: /^\p{Extended_Pictographic}$/u });
    await expect
      .poll(() => shown.evaluateAll((all) => all.map((one) => one.ariaLabel)))
      .toEqual(["👋", "🟢"]);
    await openPanel("Sticker");
  });

  it("are seen whole: in their set, in the chat and large", async () => {
    const { page } = ben.user;
    await ben.user
      .bubble("See https")
      .getByRole("link", { name: /addstickers/ })
      .click();
    await expect.poll(() => middleOf(page.getByRole("listitem", { name: "🟢" }))).toBe("green");
    await page.getByRole("button", { name: "Back" }).last().click();
    const sticker = ben.user.bubbles.and(page.getByLabel("[Sticker 🟢]")).getByRole("button").last();
    await expect.poll(() => middleOf(sticker)).toBe("green");
    await sticker.click();
    await page.getByText("Round Fellows").waitFor();
    await expect.poll(() => middleOf(page.locator("canvas").first())).toBe("green");
    await page.keyboard.press("Escape");
  });

  it("stand within the words, or for a single emoji", async () => {
    await add(/addemoji/);
    await ana.user.field.fill("Hot ");
    await openPanel("Emoji");
    await press("Tiny Signs");
    await press("🔥");
    await ana.user.page.keyboard.press("Enter");
    const words = ben.user.bubble("Hot");
    await expect.poll(() => middleOf(words.locator("canvas"))).toBe("red");
    await ana.user.send("🥳");
    const alone = ben.user.bubbles.and(ben.user.page.getByLabel("🥳"));
    await expect.poll(() => middleOf(alone.locator("canvas"))).toBe("red");
  });
});
