import { rmSync } from "node:fs";
import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import { pickFiles, sendPicked } from "../../outcomes/pickFiles.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("a data directory that lies elsewhere now", ({ mia, program, ana }) => {
  it.each(["closed", "running"])("sends once what waited there when it was copied %s", async (state) => {
    const { length } = ana.messages;
    const tunnel = await program.enterTunnel();
    await mia.open("Ana Lima");
    const photos = await Promise.all(
      ["aurora-0", "cake-0"].map(async (name) => ({
        name: `${name}.jpg`,
        mimeType: "image/jpeg",
        buffer: Buffer.from(await sample(`photos/${name}.jpg`).read()),
      })),
    );
    await pickFiles(mia, "Image", ...photos);
    await sendPicked(mia, "Our album");
    const buffer = Buffer.from(`%PDF-1.4 ${state}`);
    await pickFiles(mia, "File", { name: "Résumé (1), रिपोर्ट.pdf", mimeType: "application/pdf", buffer });
    await sendPicked(mia, "The report");
    await mia.send("And words");
    await mia.bubble("And words").waitFor();
    // The library has them all by then.
    await expect.poll(() => program.preferences.match(/"state\\":\\"asked/g)?.length).toBe(3);
    // The page hears a moment later that the disk has them. Before a hand can close it, it has.
    await delay(500);
    const copied = state === "running" ? program.moveHouse() : undefined;
    await program.end(copied ? "abruptly" : "politely");
    rmSync(copied ?? program.moveHouse(), { recursive: true });
    tunnel.end();

    await program.start();
    await mia.open("Ana Lima");
    const sent = () => ana.messages.slice(length).map(({ text }) => text);
    await expect.poll(() => sent().toSorted()).toEqual(["", "And words", "Our album", "The report"]);
    // Nothing is left that waits or has failed.
    await expect.poll(() => program.preferences).not.toContain("outbox.");
    expect((await mia.texts()).filter((text) => text.includes("not sent"))).toEqual([]);
  });
});
