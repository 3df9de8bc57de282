import { readFileSync } from "node:fs";
import type { Locator } from "playwright-core";
import { beforeEach, expect, it } from "vitest";
import { encodeJpeg } from "../../simulator/media/encodeJpeg.ts";
import { Picture } from "../../simulator/media/Picture.ts";
import { addPhoto } from "../telegram/methods/files.ts";
import { Others } from "../telegram/Others.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { heldUpright, Painter } from "./Painter.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const painter = new Painter();
const photo = (buffer: Buffer) => ({ name: "IMG 2041, See.JPG", mimeType: "image/jpeg", buffer });

/** From the upper left corner on, as they are read. */
const corners = [
  [0.1, 0.1],
  [0.9, 0.1],
  [0.1, 0.9],
  [0.9, 0.9],
] as const;

describeOutcomes("pictures", ({ ana, ben, chat, group, write }) => {
  beforeEach(async () => {
    await Promise.all([ana.user.open("Ben Bauer"), ben.user.open("Ana Lima")]);
  });

  /** Ben saves the picture of a message on his machine. */
  async function saved(caption: string, name = "Image"): Promise<Buffer> {
    const known = ben.program.savedPictures;
    await ben.user.bubble(caption).getByRole("button", { name }).click({ button: "right" });
    await ben.user.page.getByRole("menuitem", { name: "Save Image" }).click();
    const news = () => ben.program.savedPictures.filter((path) => !known.includes(path));
    await expect.poll(news).toHaveLength(1);
    return readFileSync(news()[0]!);
  }

  async function edit(...steps: (string | [from: [number, number], to: [number, number]])[]) {
    const { page } = ana.user;
    await page.getByRole("button", { name: "Edit", exact: true }).click();
    const crop = page.locator("[data-crop]");
    await crop.waitFor();
    await page.waitForFunction(() => document.getAnimations().length === 0);
    for (const step of steps) {
      if (typeof step === "string") await page.getByRole("button", { name: step, exact: true }).click();
      else {
        const box = (await crop.boundingBox())!;
        const [from, to] = step.map(([x, y]) => [box.x + x * box.width, box.y + y * box.height] as const);
        await page.mouse.move(...from!);
        await page.mouse.down();
        await page.mouse.move(...to!, { steps: 5 });
        await page.mouse.up();
      }
    }
    await page.getByRole("button", { name: "Done", exact: true }).click();
    await page.getByRole("textbox", { name: "Add description..." }).waitFor();
  }

  it("arrive upright as the camera was held, and with the words", async () => {
    await pickFiles(ana.user, "Image", photo(heldUpright(await painter.corners(1600, 1000))));
    const words = "Der See 👩‍👩‍👧, 你好 & مرحبا\n\nhttps://example.org";
    await sendPicked(ana.user, words);
    await ben.user.bubble("Der See").getByRole("link", { name: "https://example.org" }).waitFor();
    expect(ben.account.openChat("user", ana.account.me).newest!.text).toBe(words);
    const { size, colors } = await painter.look(await saved("Der See"), ...corners);
    expect({ size, colors }).toEqual({ size: [800, 1280], colors: ["blue", "red", "yellow", "green"] });
  });

  it("are upright, small and large, when they are sent in full, and untouched where that is possible", async () => {
    const camera = heldUpright(await painter.corners(1600, 1000));
    await pickFiles(ana.user, "Image", photo(camera));
    await ana.user.page.getByRole("button", { name: "Original" }).click();
    await sendPicked(ana.user, "In full");
    const { page } = ben.user;
    const small = ben.user.bubble("In full").getByRole("button", { name: "Image" });
    // In full view there is room beside it.
    const middle = [[0.4, 0.4] as const, [0.6, 0.4] as const, [0.4, 0.6] as const];
    const seen = async (what: Locator) => (await painter.look(await what.screenshot(), ...middle)).colors;
    const upright = ["blue", "red", "yellow"];
    await expect.poll(() => seen(small)).toEqual(upright);
    // Telegram takes the pixels as they lie.
    const arrived = await saved("In full");
    expect(arrived.includes("Exif")).toBe(false);
    expect(await painter.look(arrived, ...corners)).toEqual({
      size: [1000, 1600],
      colors: ["blue", "red", "yellow", "green"],
    });
    await small.click();
    await expect.poll(() => seen(page.getByRole("img", { name: "Image" }).last())).toEqual(upright);
    await page.keyboard.press("Escape");

    const held = await painter.corners(1600, 1000);
    await pickFiles(ana.user, "Image", photo(held));
    await ana.user.page.getByRole("button", { name: "Original" }).click();
    await sendPicked(ana.user, "Untouched");
    expect(await saved("Untouched")).toEqual(held);

    // Nor does Telegram remember in which colours a phone took it.
    const wide = await painter.corners(800, 600, "image/jpeg", "display-p3");
    await pickFiles(ana.user, "Image", photo(wide));
    await ana.user.page.getByRole("button", { name: "Original" }).click();
    await sendPicked(ana.user, "Flowers");
    const flowers = await saved("Flowers");
    const displayP3 = Buffer.from("P3", "utf16le");
    expect([wide, flowers].map((jpeg) => jpeg.includes(displayP3))).toEqual([true, false]);
  });

  it("arrive as they were cropped, turned and drawn on", async () => {
    await pickFiles(ana.user, "Image", photo(heldUpright(await painter.corners(1600, 1000))));
    // Without the upper quarter; then blue is at the upper left, and a stroke over it.
    await edit(
      [
        [0, 0],
        [0, 0.25],
      ],
      "Obscure",
      [
        [0.05, 0.1],
        [0.2, 0.1],
      ],
      "Rotate",
      "Rotate",
      "Rotate",
    );
    // What is done later goes on from there.
    await edit("Rotate", "Rotate");
    await sendPicked(ana.user, "Edited");
    await ben.user.bubble("Edited").waitFor();
    const { size, colors } = await painter.look(await saved("Edited"), ...corners);
    expect(size).toEqual([1200, 1000]);
    expect(colors).toEqual(["yellow", "black", "green", "red"]);
  });

  it("arrive as an album, in the order that was arranged", async () => {
    const { page } = ana.user;
    const tall = {
      name: "tall.png",
      mimeType: "image/png",
      buffer: await painter.corners(300, 900, "image/png"),
    };
    const wide = photo(await painter.corners(1200, 400));
    const square = { ...photo(await painter.corners(500, 500)), name: "square.jpg" };
    await pickFiles(ana.user, "Image", wide, tall, square);
    await page.getByRole("button", { name: "square.jpg", exact: true }).press("Control+ArrowLeft");
    await page.getByRole("button", { name: "tall.png", exact: true }).press("Control+ArrowLeft");
    await page.getByRole("button", { name: "tall.png", exact: true }).press("Control+ArrowLeft");
    await sendPicked(ana.user, "Three, at once");
    const tiles = ben.user.bubble("Three, at once").getByRole("button", { name: "Image" });
    await expect.poll(() => tiles.count()).toBe(3);
    await tiles.first().click();
    const { page: there } = ben.user;
    const shape = () =>
      there.locator('[data-image-page="current"] canvas').evaluate((canvas: HTMLCanvasElement) => {
        const ratio = canvas.width / canvas.height;
        return ratio < 0.9 ? "tall" : ratio > 1.1 ? "wide" : "square";
      });
    for (const expected of ["tall", "wide", "square"]) {
      await expect.poll(shape).toBe(expected);
      await there.keyboard.press("ArrowRight");
    }
    await there.keyboard.press("Escape");
  });

  it("of an album have words of their own, are saved and edited one by one, and copied together", async () => {
    const album = { "Up to the lighthouse": 500, "Meet us at gate B": 900 };
    for (const [words, width] of Object.entries(album)) {
      const media = addPhoto(ana.account, await painter.corners(width, 500));
      write(chat, words, { media, albumId: 77n });
    }
    await ben.user.bubble("Up to the lighthouse").getByText("Meet us at gate B").waitFor();
    expect((await painter.look(await saved("gate B", "Image 2"))).size).toEqual([900, 500]);
    await ana.user.choose("Meet us at gate B", "Edit");
    await ana.user.send("Meet us at gate C");
    await ben.user.bubble("Up to the lighthouse").getByText("Meet us at gate C").waitFor();
    await ben.user.page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await ben.user.choose("gate C", "Copy");
    const copied = () => ben.user.page.evaluate(() => navigator.clipboard.readText());
    await expect.poll(copied).toBe("Up to the lighthouse\nMeet us at gate C");
  });

  it("can be saved on the way from one to the next", async () => {
    const { page } = ben.user;
    for (const [words, width] of Object.entries({ "The first": 300, "The second": 300, "The third": 900 }))
      write(chat, words, { media: addPhoto(ana.account, await painter.corners(width, 300)) });
    await ben.user.bubble("The third").waitFor();
    await ben.user.bubble("The first").getByRole("button", { name: "Image" }).click();
    await page.getByRole("button", { name: "Save Image" }).click();
    for (let step = 0; step < 2; step++) {
      await page.keyboard.press("ArrowRight");
      // Each picture has its own right to be saved.
      await page.waitForTimeout(500);
    }
    const canvas = page.locator('[data-image-page="current"] canvas');
    const size = () => canvas.evaluate(({ width, height }: HTMLCanvasElement) => width / height);
    await expect.poll(size).toBeGreaterThan(2);
    await page.keyboard.press("Escape");
  });

  it("are covered until somebody wants to see them, when they spoil something", async () => {
    const media = { ...addPhoto(ana.account, await painter.corners(800, 800)), spoiler: true };
    write(chat, "Who won", { media });
    const bubble = ben.user.bubble("Who won");
    const cover = bubble.getByRole("button", { name: /spoiler/i });
    const seen = async (what: Locator) => (await painter.look(await what.screenshot(), [0.2, 0.2])).colors[0];
    expect(await seen(cover)).not.toBe("red");
    await cover.click();
    await expect.poll(() => seen(bubble.getByRole("button", { name: "Image" }))).toBe("red");
  });

  it("can be passed on without their words", async () => {
    const { page } = ben.user;
    await pickFiles(ana.user, "Image", photo(await painter.corners(400, 400)));
    await sendPicked(ana.user, "Only for you");
    await ben.user.bubble("Only for you").waitFor();
    await ben.user.choose("Only for you", "Forward");
    await page.getByText("Remove caption").click();
    await page.getByRole("main").last().getByText("Picnic").last().click();
    await ana.user.open("Picnic");
    const photos = ana.user.bubbles.filter({ has: ana.user.page.getByRole("button", { name: "Image" }) });
    await photos.last().waitFor();
    expect(await photos.last().innerText()).not.toContain("Only for you");
  });

  it("that are withdrawn leave the eyes of whoever looks at them", async () => {
    const { page } = ben.user;
    const others = new Others(ana.account);
    const viewer = page.locator("[data-image-page]").first();
    const media = () => painter.corners(500, 500).then((buffer) => addPhoto(ana.account, buffer));
    const [edited, deleted] = [
      write(group, "Edited", { media: await media() }),
      write(group, "Deleted", { media: await media() }),
    ];
    await ben.user.open("Picnic");
    await ben.user.bubble("Edited").getByRole("button", { name: "Image" }).click();
    await viewer.waitFor();
    edited.media = await media();
    others.edit(group, edited, "Another one");
    await viewer.waitFor({ state: "detached" });

    others.pin(group, deleted, ana.account.me);
    await page.getByRole("button", { name: "Chat Info" }).last().click();
    await page.getByRole("button", { name: "Pinned Messages" }).last().click();
    await page.getByRole("listitem").getByRole("button", { name: "Open", exact: true }).click();
    await viewer.waitFor();
    others.remove(group, deleted);
    await viewer.waitFor({ state: "detached" });
  });

  it("of a whole holiday follow one another, and nothing else of the chat counts as read by that", async () => {
    const { page } = ben.user;
    const earlier = group.messages.filter(({ media }) => media).length;
    const photos = Array.from({ length: 130 }, (_, index) => {
      if (index % 10 === 0) write(group, `Day ${index / 10 + 1}`);
      // Each has a shape of its own.
      const media = addPhoto(ana.account, Buffer.from(encodeJpeg(new Picture(100 + index, 100))));
      return write(group, index === 0 ? "Here we go" : "", { media });
    });
    await ben.user.open("Picnic");
    await ben.user.bubble("Here we go").getByRole("button", { name: "Image" }).click();
    const counter = page.getByRole("slider", { name: "Image" });
    const sees = async (number: number, place: number, count: number) => {
      await expect.poll(() => counter.innerText()).toBe(`${earlier + place} / ${earlier + count}`);
      const canvas = page.locator('[data-image-page="current"] canvas');
      const shape = () => canvas.evaluate(({ width, height }: HTMLCanvasElement) => width / height);
      await expect.poll(shape).toBeCloseTo((100 + number) / 100, 2);
    };
    await sees(0, 1, 130);
    for (let number = 1; number < 130; number++) {
      await page.keyboard.press("ArrowRight");
      await counter.and(page.getByText(`${earlier + number + 1} / `)).waitFor();
    }
    await sees(129, 130, 130);
    await ben.user.row("Picnic, 1[34]\\d unread messages").waitFor();
    // What is deleted leaves the row, and closes the viewer when it is in view.
    const others = new Others(ana.account);
    others.remove(group, photos[128]!);
    await sees(129, 129, 129);
    await page.keyboard.press("ArrowLeft");
    await sees(127, 128, 129);
    others.remove(group, photos[127]!);
    await counter.waitFor({ state: "detached" });
    expect(await ben.user.bubble("Here we go").isVisible()).toBe(true);
  });
});
