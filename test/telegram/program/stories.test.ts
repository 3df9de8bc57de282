import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { addPhoto } from "../methods/files.ts";
import { postStory, removeStory } from "../methods/stories.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("stories over the real library", ({ mia, account, ana }) => {
  it("go on when one is taken back, unless somebody is answering it", async () => {
    const photo = addPhoto(account, Buffer.from(await sample("photos/cake-0.jpg").read()));
    const post = (caption: string) => postStory(account, ana, photo, { caption });
    const [bread, cake] = [post("Bread"), post("Cake"), post("Rolls")];
    const { page } = mia;
    const shows = (caption: string) => page.getByRole("region", { name: "Stories" }).getByText(caption);

    await page.getByRole("button", { name: "Moments" }).click();
    await page.getByRole("button", { name: "Ana Lima" }).click();
    await shows("Bread").waitFor();
    await page.getByRole("button", { name: "Pause" }).click();
    removeStory(account, ana, bread);
    await shows("Cake").waitFor();

    const field = page.getByRole("textbox", { name: "Reply to Ana Lima…" });
    await field.fill("What a ca");
    removeStory(account, ana, cake);
    await expect.poll(() => page.getByRole("list", { name: "Stories" }).count()).toBe(1);
    await field.pressSequentially("ke!");
    await field.press("Enter");
    await expect.poll(() => ana.newest).toMatchObject({ text: "What a cake!", story: cake.id });
    await shows("Rolls").waitFor();
    await expect.poll(() => ana.readStory).toBe(3);
  });
});
