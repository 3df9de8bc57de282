import { readFileSync } from "node:fs";
import { basename } from "node:path";
import { expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const cake = Buffer.from(await sample("photos/cake-0.jpg").read());
const report = Buffer.concat([Buffer.from("%PDF-1.4\n"), Buffer.alloc(300_000, "Zeile 7, 你好\n")]);

describeOutcomes("secret chats", ({ ana, ben }) => {
  it("have on both sides what was written, shown and sent, and lose it on both", async () => {
    await ben.user.open("Ana Lima");
    await ben.user.page.getByRole("button", { name: "Ana Lima" }).last().click();
    await ben.user.page.getByText("Start secret chat").click();
    await ben.user.send("The code is 1234");
    await ana.user.row("Ben Bauer, Secret chat, 1 unread message, The code is 1234").click();
    await ana.user.choose("The code is 1234", "Quote");
    await ana.user.send("Which code?");
    await ben.user.bubble("Which code?").getByText("The code is 1234").waitFor();

    await pickFiles(ana.user, "Image", { name: "cake.jpg", mimeType: "image/jpeg", buffer: cake });
    await sendPicked(ana.user, "With candles");
    const photo = ben.user.bubble("With candles").locator("img").last();
    await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1280);
    const name = "Bericht Nr. 7, 你好.pdf";
    await pickFiles(ana.user, "File", { name, mimeType: "application/pdf", buffer: report });
    await sendPicked(ana.user, "The report");
    const file = ben.user.bubble("The report").getByRole("button", { name });
    await file.filter({ hasText: "Download" }).click();
    await file.filter({ hasText: "Open" }).click();
    await expect.poll(() => ben.program.opened.map((path) => basename(path))).toEqual([name]);
    expect(readFileSync(ben.program.opened[0]!).equals(report)).toBe(true);
    // By then the program has deleted its own copy, and has it from Telegram.
    await ana.user.page.waitForTimeout(13_000);
    const own = ana.user.bubble("The report").getByRole("button", { name });
    await own.filter({ hasText: "Download" }).click();
    await own.filter({ hasText: "Open" }).click();
    await expect.poll(() => ana.program.opened.map((path) => basename(path))).toEqual([name]);
    expect(readFileSync(ana.program.opened[0]!).equals(report)).toBe(true);

    await ana.user.choose("With candles", "Delete");
    await ana.user.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
    await expect.poll(() => ben.user.page.getByText("With candles").count()).toBe(0);
  });

  it("tell no service the address of a place that is sent there", async () => {
    const { page } = ana.user;
    await page.context().grantPermissions(["geolocation"]);
    await page.context().setGeolocation({ latitude: 38.7139, longitude: -9.1334 });
    await page.getByRole("button", { name: "More" }).last().click();
    await page.getByRole("button", { name: "Location" }).click();
    const send = page.getByRole("button", { name: "Send", exact: true }).last();
    await page.getByRole("button", { name: "My location", disabled: false }).waitFor();
    await expect.poll(() => ana.program.web.askedOf("mapTiles").length).toBeGreaterThan(0);
    await send.click();
    await ben.user.bubbles.last().getByRole("button", { name: "Location" }).click();
    await ben.user.page.getByText("38.713900, -9.133400").waitFor();
    for (const { program } of [ana, ben]) expect(program.web.askedOf("geocoding")).toEqual([]);
  });
});
