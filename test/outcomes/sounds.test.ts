import { expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { addDocument, addPhoto } from "../telegram/methods/files.ts";
import { postStory } from "../telegram/methods/stories.ts";
import { Others } from "../telegram/Others.ts";
import type { Written } from "../telegram/scheme/Tl.ts";
import { PhoneCall } from "../telegram/world/PhoneCall.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Ears } from "./Ears.ts";

const [tune, note, film, cake] = (await Promise.all(
  ["music/tune.mp3", "voice/voice9.ogg", "videos/sailing.mp4", "photos/cake-0.jpg"].map(async (name) =>
    Buffer.from(await sample(name).read()),
  ),
)) as [Buffer, Buffer, Buffer, Buffer];

/** Nothing ends by itself while a busy machine looks on. */
const longTune = Buffer.concat(Array.from({ length: 12 }, () => tune));

describeOutcomes("music and what is said", ({ ana, ben, group, chat, write }) => {
  const music = (title: string) =>
    addDocument(ana.account, longTune, "audio/mpeg", [
      { _: "documentAttributeAudio", title, performer: "The Oars, feat. Zoë 🚣🏽", duration: 96 },
      { _: "documentAttributeFilename", file_name: `${title}.mp3` },
    ]);
  const voice = {
    ...addDocument(ana.account, note, "audio/ogg", [
      { _: "documentAttributeAudio", voice: true, duration: 9 },
    ]),
    voice: true,
  } as const;
  const video = (): Written<"MessageMedia"> =>
    addDocument(ana.account, film, "video/mp4", [
      { _: "documentAttributeVideo", duration: 8, w: 640, h: 360, supports_streaming: true },
    ]);
  const [moon, ferry, breeze] = ["月亮代表我的心", "Ferry, slow and late", "نسم علينا الهوى"] as const;
  write(group, "", { media: music(moon) });
  const mistake = write(group, "", { media: music("A mistake") });
  for (const title of [ferry, breeze]) write(group, "", { media: music(title) });
  const said = write(chat, "Listen to this", { media: voice });
  write(chat, "The sea", { media: video() });

  let ears: Ears;
  const { user } = ben;
  const bar = () => user.page.getByRole("region", { name: "Music" });
  const play = (message: string) => user.bubble(message).getByRole("button", { name: "Play" }).click();
  /** What is heard: the title of a piece, or what kind of sound it is. */
  const heard = async () =>
    (await ears.playing())
      .map(({ name }) =>
        name
          .replace(/\.mp3$/, "")
          .replace(/^\d+\.oga$/, "a note")
          .replace(/^\d+(\.mp4)?$/, "a film"),
      )
      .join(" and ");
  const hears = (what: string) => expect.poll(heard).toBe(what);

  it("a piece plays on when its chat is closed, then the next one that is still there, and the bar names it", async () => {
    ears = await Ears.at(user.page);
    await user.open("Picnic");
    await play(moon);
    await hears(moon);
    new Others(ana.account).remove(group, mistake);
    await user.bubble("A mistake").waitFor({ state: "detached" });
    await user.open("Ana Lima");
    await ears.toEnd();
    await hears(ferry);
    await bar().getByText(ferry).waitFor();
    await bar().getByText("The Oars, feat. Zoë 🚣🏽").waitFor();
    await bar()
      .getByText(/0:0\d \/ 1:3\d/)
      .waitFor();
  });

  it("goes on where it was after a call that nobody took; what was paused stays so", async () => {
    const anasChat = ben.account.openChat("user", ana.account.me);
    const ring = async () => {
      const call = PhoneCall.from(ben.account, anasChat, "zelk-1");
      await user.page.getByRole("button", { name: "Decline", exact: true }).waitFor();
      await expect.poll(heard).toMatch(/^incoming/);
      return call;
    };
    const { seconds } = (await ears.only())!;
    await ring();
    await user.page.getByRole("button", { name: "Decline", exact: true }).click();
    await hears(ferry);
    expect((await ears.only())!.seconds).toBeGreaterThanOrEqual(seconds);

    await play("Listen to this");
    await hears("a note");
    (await ring()).discard("missed");
    await hears("a note");
    await ears.toEnd();
    await hears(ferry);

    await bar().getByRole("button", { name: "Pause" }).click();
    (await ring()).discard("missed");
    await user.page.getByRole("button", { name: "Decline", exact: true }).waitFor({ state: "detached" });
    await hears("");
    await bar().getByRole("button", { name: "Play", exact: true }).click();
    await hears(ferry);
  });

  it("who sent a note learns that it was heard", async () => {
    await expect.poll(() => said.isOpened).toBe(true);
  });

  it("waits while its listener sees a film or stories, and goes on when these are closed", async () => {
    const { page } = user;
    await play("The sea");
    await hears("a film");
    await page.keyboard.press("Escape");
    await hears(ferry);

    const anasChat = ben.account.openChat("user", ana.account.me);
    postStory(ben.account, anasChat, video(), { caption: "Waves" });
    postStory(ben.account, anasChat, addPhoto(ben.account, cake), { caption: "Cake" });
    postStory(ben.account, anasChat, video(), { caption: "More waves" });
    await page.getByRole("button", { name: "Moments" }).click();
    await page.getByRole("button", { name: "Ana Lima" }).click();
    const stories = page.getByRole("region", { name: "Stories" });
    await stories.getByText("Waves", { exact: true }).waitFor();
    await hears("a film");
    await ears.toEnd();
    await stories.getByText("Cake").waitFor();
    await hears("");
    await stories.getByText("More waves").waitFor();
    await hears("a film");
    await stories.getByRole("button", { name: "Close" }).click();
    await hears(ferry);
  });

  it("repeats one piece, or goes on in any order, as its listener wants", async () => {
    await bar().getByRole("button", { name: "Play in order" }).click();
    await ears.toEnd();
    await expect.poll(async () => (await ears.only())?.seconds).toBeLessThan(3);
    await hears(ferry);
    await bar().getByRole("button", { name: "Repeat one" }).click();
    await ears.toEnd();
    await expect.poll(heard).toMatch(new RegExp(`^(${moon}|${breeze})$`));
    await bar().getByRole("button", { name: "Shuffle" }).click();
  });

  it("what was put on the list is there in the next run, in its order, and plays", async () => {
    const { page } = user;
    await page.getByRole("button", { name: "Messages" }).click();
    await user.open("Picnic");
    for (const title of [breeze, moon]) {
      await user.bubble(title).getByText(title).click({ button: "right" });
      await page.getByRole("menuitem", { name: "Playlist" }).click();
      await page.getByText("Added to playlist").last().waitFor();
    }
    await ben.program.end();
    await ben.program.start();
    ears = await Ears.at(user.page);
    await user.open("Picnic");
    await play(breeze);
    await hears(breeze);
    await ears.toEnd();
    await hears(moon);
    await bar().getByRole("button", { name: "Playlist" }).click();
    await user.page.getByRole("dialog").getByText("Play queue (2)").waitFor();
  });
});
