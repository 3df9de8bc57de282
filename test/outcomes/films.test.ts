/*
 * Ben watches a film from his chat with Ana and answers her story. The film test follows a single
 * player through `Ears`: it jumps ahead, gets faster, plays on in a small picture while other
 * chats are read, and after a restart resumes where it stopped. The story test starts on Ben's
 * page and ends on Ana's, where his words must arrive unchanged with a mention of the story.
 */
import { expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { addDocument, addPhoto } from "../telegram/methods/files.ts";
import { postStory } from "../telegram/methods/stories.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Ears } from "./Ears.ts";

/** Two minutes. */
const crossing = Buffer.from(await sample("videos/crossing.mp4").read());
const cake = Buffer.from(await sample("photos/cake-0.jpg").read());

describeOutcomes("films and stories", ({ ana, ben, chat, write }) => {
  // These 29 lines make the chat long enough to scroll in. The film is written after them and so
  // stands at the end, where `play` looks for it.
  for (let count = 1; count < 30; count++) write(chat, `Line ${count}`);
  const attributes = [
    { _: "documentAttributeVideo", duration: 120, w: 480, h: 270, supports_streaming: true },
  ] as const;
  write(chat, "The crossing", { media: addDocument(ana.account, crossing, "video/mp4", attributes) });

  const { user } = ben;
  const play = async () => {
    // A restarted program has a new page, so each run gets ears of its own and hands them back.
    const ears = await Ears.at(user.page);
    await user.open("Ana Lima");
    await user.pressInMessages("End");
    await user.bubble("The crossing").getByRole("button", { name: "Play" }).click();
    // There may be no sound yet, which gives undefined; the poll goes on until the film has really
    // begun.
    await expect.poll(async () => (await ears.only())?.seconds).toBeGreaterThan(0.1);
    return ears;
  };
  const choose = async (menu: RegExp, entry: string) => {
    await user.page.getByRole("button", { name: menu }).click();
    await user.page.getByRole("menuitemradio", { name: entry, exact: true }).click();
  };

  it("a film goes on, as fast as its viewer wants, while they read on; the next run begins where they stopped", async () => {
    const { page } = user;
    const ears = await play();
    // These jumps bring the film beyond the 30 seconds that are checked below.
    for (const key of ["ArrowRight", "ArrowRight", "ArrowRight"]) await page.keyboard.press(key);
    await choose(/Playback Speed/, "1.5x");
    await choose(/display mode/, "Picture in Picture");
    await user.scroll(-500);
    await user.open("Picnic");
    const film = await ears.only();
    expect(film).toMatchObject({ speed: 1.5, volume: 1 });
    expect(film!.seconds).toBeGreaterThan(30);
    // The film must still be running in another chat: if it stood at 31 seconds, it has to pass
    // 32.
    await expect.poll(async () => (await ears.only())!.seconds).toBeGreaterThan(film!.seconds + 1);
    await page.getByRole("region", { name: "Videos" }).getByRole("button", { name: "Mute" }).click();
    expect(await ears.only()).toMatchObject({ volume: 0 });

    await ben.program.end();
    await ben.program.start();
    const later = await play();
    // `play` is content with 0.1 seconds, so a position beyond 30 right after it shows that the
    // film did not begin at the start.
    expect((await later.only())!.seconds).toBeGreaterThan(30);
    await user.page.keyboard.press("Escape");
    await expect.poll(() => later.playing()).toEqual([]);
  });

  it("who showed a story reads which words answer it", async () => {
    const { page } = user;
    const photo = addPhoto(ana.account, cake);
    postStory(ben.account, ben.account.openChat("user", ana.account.me), photo, {
      caption: "Who wants a piece? 🍰",
    });
    await page.getByRole("button", { name: "Moments" }).click();
    await page.getByRole("button", { name: "Ana Lima" }).click();
    const field = page.getByRole("textbox", { name: "Reply to Ana Lima…" });
    // The line break, the emoji joined from several characters and the Chinese name must all
    // survive. `fill` enters the break as text, and the Enter after it sends.
    const words = "Me, please: two 👨‍👩‍👧\nand one for 李雷";
    await field.fill(words);
    await field.press("Enter");
    await ana.user.open("Ben Bauer");
    await ana.user.pressInMessages("End");
    const answer = ana.user.bubble("Me, please");
    expect(await answer.innerText()).toContain(words);
    // The name and the word "Story" may stand on separate lines, which `\s+` allows.
    expect(await answer.innerText()).toMatch(/Ana Lima\s+Story/);
  });
});
