import { beforeAll, expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { addPhoto } from "../telegram/methods/files.ts";
import { Others } from "../telegram/Others.ts";
import { addressOf } from "../telegram/web/Web.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

const marked = (text: string, words: string, _: "messageEntitySpoiler" | "messageEntityPre") =>
  ({ _, offset: text.indexOf(words), length: words.length, language: "js" }) as const;

describeOutcomes("translations", ({ ana, ben, group, write }) => {
  const riddle = "Who did it?\nIt was the old gardener, they say\nlet a = 1;";
  write(group, riddle, {
    entities: [
      marked(riddle, "the old gardener", "messageEntitySpoiler"),
      marked(riddle, "let a = 1;", "messageEntityPre"),
    ],
  });
  const list = "Rosa keeps a secret\n| Who | What |\n|---|---|\n| Ben | cups |";
  write(group, list, { entities: [marked(list, "a secret", "messageEntitySpoiler")] });
  const blocks = ["Circles are round", "Squares aren’t"].map((text) => ({
    _: "pageBlockParagraph" as const,
    text: { _: "textPlain" as const, text },
  }));
  write(group, "", { post: { _: "richMessage", blocks, photos: [], documents: [] } });
  write(group, "Der Zug fährt um neun, und das Wetter ist gut");
  const plan = write(group, "We’re off at 9:40 & “ready” 🚂\n\nBring a/b, see example.org");
  beforeAll(async () => {
    const picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    write(group, "Cherry cake, of course", { media: addPhoto(ana.account, picture) });
  });

  const button = (name: string) => ben.user.page.getByRole("button", { name }).last();

  async function changeSettings(change: () => Promise<void>) {
    const { page } = ben.user;
    await page.getByRole("button", { name: "Ben" }).first().click();
    await button("Settings").click();
    await button("Translate").click();
    await change();
    await page.getByRole("button", { name: "Back" }).first().click();
    await page.getByRole("button", { name: "Close" }).first().click();
    await ben.user.open("Picnic");
  }

  const typeAccess = async (address: string, key?: string) => {
    await ben.user.page.getByLabel("URL").fill(address);
    if (key) await ben.user.page.getByLabel("API key").fill(key);
    await ben.user.page.keyboard.press("Enter");
  };

  /** What stands below a message then, as it looks. */
  async function translationOf(words: string): Promise<string> {
    await ben.user.choose(words, "Translate");
    const block = ben.user
      .bubble(words)
      .locator("div", { hasText: /^Translate\S/ })
      .last();
    return (await block.innerText()).replace(/^Translate\n/, "");
  }

  it("of Telegram leave covered what was covered, and code as it is", async () => {
    await changeSettings(async () => {
      await ben.user.page.getByRole("switch").click();
      await button("Target Language").click();
      await button("Deutsch").click();
    });
    const text = "de: Who did it?\nIt was de: the old gardenerde: , they say\njs\nlet a = 1;";
    expect(await translationOf("Who did it")).toBe(text);
    const covered = ben.user.bubble("Who did it").getByRole("button", { name: "•••" });
    expect(await covered.allTextContents()).toEqual(["the old gardener", "de: the old gardener"]);
    await translationOf("Rosa keeps");
    const secret = ben.user.bubble("Rosa keeps").getByRole("button", { name: "•••" });
    expect(await secret.allTextContents()).toEqual(["a secret", "de: a secret"]);
    expect(await translationOf("Circles")).toBe("de: Circles are round\n\nSquares aren’t");
    expect(await translationOf("Cherry cake")).toBe("de: Cherry cake, of course");
  });

  it.each(["MyMemory", "Lingva", "LibreTranslate"])("of %s have each line in its place", async (service) => {
    await changeSettings(async () => {
      await button("Translation Service").click();
      await button(service).click();
      if (service === "LibreTranslate") await typeAccess(addressOf("libreTranslate"), "key of this server");
    });
    const lines = "de«We’re off at 9:40 & “ready” 🚂»\n\nde«Bring a/b, see example.org»";
    expect(await translationOf("off at 9:40")).toBe(lines);
  });

  it("aren’t shown of what is in the reader’s language already", async () => {
    await ben.user.choose("Der Zug", "Translate");
    await ben.user.page.getByText("nothing to translate").waitFor();
    expect(await ben.user.bubble("Der Zug").getByText("Translate").count()).toBe(0);
  });

  it("go when something of their message is covered later", async () => {
    const translation = ben.user.bubble("off at 9:40").getByText("de«");
    expect(await translation.count()).toBeGreaterThan(0);
    plan.entities = [marked(plan.text, "ready", "messageEntitySpoiler")];
    new Others(ana.account).edit(group, plan, plan.text);
    await ben.user.bubble("off at 9:40").getByRole("button", { name: "•••" }).waitFor();
    expect(await translation.count()).toBe(0);
  });

  it("bring the key of one server to no other", async () => {
    await changeSettings(() => typeAccess(addressOf("libreTranslate").replace("127.0.0.1", "localhost")));
    const { web } = ben.program;
    const before = web.asked.length;
    await ben.user.choose("Cherry cake", "Translate");
    await expect.poll(() => web.asked.length).toBeGreaterThan(before);
    expect(JSON.parse(web.asked.at(-1)!.body).api_key).toBeUndefined();
  });
});
