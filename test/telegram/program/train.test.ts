import { expect, it } from "vitest";
import { encodeJpeg } from "../../../simulator/media/encodeJpeg.ts";
import { Picture } from "../../../simulator/media/Picture.ts";
import { pickFiles, sendPicked } from "../../outcomes/pickFiles.ts";
import { describeProgram } from "./describeProgram.ts";

/** Nothing in it can be made smaller. */
function noise(width: number, height: number): Buffer {
  const picture = new Picture(width, height);
  for (let at = 0; at < picture.pixels.length; at++) picture.pixels[at] = Math.random() * 255;
  return Buffer.from(encodeJpeg(picture));
}

describeProgram("the program on a train", ({ mia, ana, telegram: { line } }) => {
  it("gets a photo through a thin line, and sends it once", async () => {
    await mia.open("Ana Lima");
    const photo = { name: "view.jpg", mimeType: "image/jpeg", buffer: noise(780, 600) };
    await pickFiles(mia, "Image", photo);
    line.bytesPerSecond = 30_000;
    line.lag = 200;
    const before = line.up.carried;
    await sendPicked(mia, "From the train");
    const began = performance.now();
    await expect.poll(() => ana.newest?.text, { timeout: 60_000 }).toBe("From the train");
    const seconds = (performance.now() - began) / 1000;
    const sent = line.up.carried - before;
    expect(seconds).toBeLessThan(20);
    expect(sent).toBeGreaterThan(300_000);
    expect(sent).toBeLessThan(600_000);
  });
});
