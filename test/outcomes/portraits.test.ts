import { spawnSync } from "node:child_process";
import { expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import type { Somebody } from "../telegram/program/Somebody.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Painter } from "./Painter.ts";

const painter = new Painter();
const hasFfmpeg = spawnSync("ffmpeg", ["-version"]).status === 0;

describeOutcomes("portraits", ({ ana, ben }) => {
  const { user } = ana;

  const done = () => user.page.getByRole("button", { name: "Done" }).filter({ visible: true }).last().click();

  async function choose(button: string | RegExp, name: string, mimeType: string, buffer: Buffer) {
    const choice = user.page.getByRole("button", { name: button }).last();
    const [chooser] = await Promise.all([user.page.waitForEvent("filechooser"), choice.click()]);
    await chooser.setFiles({ name, mimeType, buffer });
  }

  /** Chooses a picture, and takes the square in its middle. */
  async function pick(...choice: Parameters<typeof choose>) {
    await choose(...choice);
    const editor = user.page.locator("[data-crop]");
    await editor.waitFor();
    await done();
    await editor.waitFor({ state: "detached" });
  }

  /** Colours around the middle of a chat's picture in the list. */
  const faceOf = async (who: Somebody, name: string) => {
    const face = await who.row(name).locator("img").first().screenshot();
    return (await painter.look(face, [0.35, 0.35], [0.65, 0.35], [0.35, 0.65])).colors;
  };
  const corners = ["red", "green", "blue"];

  it("of groups are there from the start", async () => {
    const { page } = user;
    await page.getByRole("button", { name: "Add friend/group" }).click();
    await page.getByRole("menuitem", { name: "Create group" }).click();
    await page.getByRole("main").last().getByText("Ben Bauer").last().click();
    await page.getByRole("button", { name: /^Done/ }).click();
    await choose("Profile photo", "us.jpg", "image/jpeg", Buffer.from("Sorry, no such photo"));
    await page.getByText("Invalid avatar file").waitFor();
    await pick("Profile photo", "us.jpg", "image/jpeg", await painter.corners(600, 900));
    await page.getByRole("textbox", { name: "Group name" }).fill("Trip, 2027");
    await done();
    await expect.poll(() => faceOf(ben.user, "Trip, 2027")).toEqual(corners);
  });

  it("of people are what others see of them", async () => {
    const { page } = user;
    await page.getByRole("button", { name: "Ana Lima", exact: true }).first().click();
    await page.getByRole("button", { name: "Edit profile" }).click();
    await page.getByRole("button", { name: /Change avatar/ }).click();
    await pick(/^Photo avatar/, "me.jpg", "image/jpeg", await painter.corners(900, 600));
    await expect.poll(() => faceOf(ben.user, "Ana Lima")).toEqual(corners);
  });

  it.skipIf(!hasFfmpeg)("move once there is a line, if they were chosen without one", async () => {
    const film = Buffer.from(await sample("videos/phone.mp4").read());
    const tunnel = await ana.program.enterTunnel();
    const { page } = user;
    await page.getByRole("button", { name: /Change avatar/ }).click();
    const choice = page.getByRole("button", { name: /^Animated avatar/ });
    const [chooser] = await Promise.all([page.waitForEvent("filechooser"), choice.click()]);
    await chooser.setFiles({ name: "me.mov", mimeType: "video/quicktime", buffer: film });
    await page.getByRole("button", { name: /Change avatar/, disabled: false }).waitFor();
    await expect.poll(() => ana.program.preferences).toContain("avatar.mp4");
    await ana.program.end();
    tunnel.end();
    await ana.program.start();
    // The small Telegram has a black picture for every film.
    await expect.poll(() => faceOf(ben.user, "Ana Lima")).toEqual(["black", "black", "black"]);
    expect(ana.account.people.get(ana.account.me)!.photos![0]!.video_sizes).toHaveLength(1);
  });
});
