import { spawnSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { BufferTarget, EncodedAudioPacketSource, EncodedPacket, Mp4OutputFormat, Output } from "mediabunny";
import { beforeEach, expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { mediaKind } from "../telegram/world/mediaKind.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { gif, movingPng, Painter } from "./Painter.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const painter = new Painter();
const film = Buffer.from(await sample("videos/sailing.mp4").read());
/** HEVC, which this browser has no decoder for. */
const phoneFilm = Buffer.from(await sample("videos/phone.mp4").read());
const tune = Buffer.from(await sample("music/tune.mp3").read());
const hasFfmpeg = spawnSync("ffmpeg", ["-version"]).status === 0;

/** Built like a film, as many recorders do it. */
async function soundAlone(): Promise<Buffer> {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const source = new EncodedAudioPacketSource("aac");
  output.addAudioTrack(source);
  await output.start();
  const description = Uint8Array.from([0x11, 0x90]);
  const decoderConfig = { codec: "mp4a.40.2", sampleRate: 48_000, numberOfChannels: 2, description };
  for (const second of [0, 1])
    await source.add(new EncodedPacket(new Uint8Array(64), "key", second, 1), { decoderConfig });
  await output.finalize();
  return Buffer.from(target.buffer!);
}

/** Two colours above two others, as pixels without any compression. */
function bitmap(side: number): Buffer {
  const head = Buffer.alloc(54);
  head.write("BM");
  head.writeUInt32LE(54, 10);
  head.writeUInt32LE(40, 14);
  head.writeUInt32LE(side, 18);
  head.writeUInt32LE(side, 22);
  head.writeUInt32LE(24 * 65536 + 1, 26);
  const colors = [0xff0000, 0xffff00, 0x0000ff, 0x00ff00];
  const pixels = Buffer.alloc(side * side * 3);
  for (let at = 0; at < side * side; at++) {
    const [x, y] = [at % side, Math.floor(at / side)];
    pixels.writeUIntLE(colors[(y * 2 >= side ? 2 : 0) + (x * 2 >= side ? 1 : 0)]!, at * 3, 3);
  }
  return Buffer.concat([head, pixels]);
}

describeOutcomes("files as they were seen", ({ ana, ben, group }) => {
  group.info.restrictions = { send_stickers: true, send_gifs: true, send_games: true, send_inline: true };
  beforeEach(async () => {
    await Promise.all([ana.user.open("Ben Bauer"), ben.user.open("Ana Lima")]);
    // Nobody reads so fast as these messages come, and whoever hasn't read stays where they are.
    await ben.user.pressInMessages("End");
  });

  const newest = () => ben.account.openChat("user", ana.account.me).newest!;
  const file = (name: string, buffer: Buffer) => ({ name, mimeType: "", buffer });

  async function send(caption: string, name: string, buffer: Buffer, isOriginal = false) {
    await pickFiles(ana.user, "Image", file(name, buffer));
    if (isOriginal) await ana.user.page.getByRole("button", { name: "Original" }).click();
    await sendPicked(ana.user, caption);
    await ben.user.bubble(caption).waitFor();
  }

  it.each([
    ["a moving picture", "waves.png", async () => movingPng(...(await frames())), "gif"],
    ["another moving picture", "blink.gif", async () => gif(2), "gif"],
    ["one that never moves", "still.gif", async () => gif(1), "photo"],
    ["a photo whose name is wrong", "scan.pdf", () => painter.corners(300, 200), "photo"],
    ["a drawing that could do harm", "chart.svg", async () => Buffer.from("<svg><script/></svg>"), "file"],
    ["the same under another name", "chart.png", async () => Buffer.from("<svg><script/></svg>"), "file"],
    ["a film that hardly anybody can play", "old.avi", async () => Buffer.from("RIFF1234AVI LIST"), "file"],
    ["a film that broke off", "lake.mp4", async () => film.subarray(0, 2000), "file"],
    ["a sound that is built like a film", "talk.mp4", soundAlone, "file"],
  ])("%s arrives as what it is", async (words, name, make, kind) => {
    await send(words, name, await make());
    expect(mediaKind(newest().media)).toBe(kind);
  });

  it("what was chosen as music arrives as what it is", async () => {
    const { page } = ana.user;
    const choose = async (name: string, buffer: Buffer) => {
      await page.getByTitle("More", { exact: true }).last().click();
      await page.getByRole("button", { name: "Audio", exact: true }).click();
      const [chooser] = await Promise.all([
        page.waitForEvent("filechooser"),
        page.getByRole("button", { name: "File", exact: true }).last().click(),
      ]);
      await chooser.setFiles(file(name, buffer));
    };
    await choose("tune.mp3", tune);
    await expect.poll(() => mediaKind(newest().media)).toBe("music");
    await choose("Report.pdf", Buffer.from("%PDF-1.4 and what it says"));
    await sendPicked(ana.user, "No music");
    await expect.poll(() => newest().text).toBe("No music");
    expect(mediaKind(newest().media)).toBe("file");
  });

  const frames = () => Promise.all([300, 300].map((side) => painter.corners(side, 200, "image/png")));

  /** What Ben sees of a message's picture. */
  async function seen(caption: string, name: string, ...points: [number, number][]) {
    const picture = ben.user.bubble(caption).getByRole("button", { name });
    await picture.evaluate((element) => element.scrollIntoView({ block: "center" }));
    const { colors } = await painter.look(await picture.screenshot(), ...points);
    // What comes next comes into view.
    await ben.user.pressInMessages("End");
    return colors;
  }

  it("a moving picture has its first picture before it moves", async () => {
    await send("The waves", "waves.png", movingPng(...(await frames())));
    const colors = () => seen("The waves", "Play", [0.2, 0.2], [0.8, 0.2], [0.2, 0.8]);
    await expect.poll(colors).toEqual(["red", "green", "blue"]);
  });

  it("a moving picture plays also where Telegram made no film of it", async () => {
    await send("Lights", "lights.gif", gif(4));
    const { page } = ben.user;
    await ben.user.bubble("Lights").getByRole("button", { name: "Play" }).click();
    const film = page.locator("video");
    await expect
      .poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime))
      .toBeGreaterThan(0.6);
    expect(await film.evaluate((video: HTMLVideoElement) => [video.videoWidth, video.duration])).toEqual([
      300, 2,
    ]);
    await page.keyboard.press("Escape");
    await film.waitFor({ state: "detached" });
  });

  it("a moving picture goes still where nothing may move, if its sender wants that", async () => {
    // Ana's group lets only her send what moves.
    await ben.user.open("Picnic");
    await pickFiles(ben.user, "Image", file("waves.png", movingPng(...(await frames()))));
    await sendPicked(ben.user, "The lake");
    const question = ben.user.page.getByRole("alertdialog");
    await question.getByText("Moving pictures can’t be sent").waitFor();
    await question.getByRole("button", { name: "Send" }).click();
    await expect.poll(() => group.newest?.text).toBe("The lake");
    expect(mediaKind(group.newest?.media)).toBe("photo");
  });

  it("a photo that broke off arrives as far as it goes, one without compression in full", async () => {
    const whole = await painter.corners(1200, 900);
    await send("Half of it", "half.jpg", whole.subarray(0, whole.length * 0.6));
    const colors = () => seen("Half of it", "Image", [0.2, 0.2], [0.8, 0.2]);
    await expect.poll(colors).toEqual(["red", "green"]);
    await send("The same in full", "half.jpg", whole.subarray(0, whole.length * 0.6), true);
    await expect
      .poll(() => seen("The same in full", "Image", [0.2, 0.2], [0.8, 0.2]))
      .toEqual(["red", "green"]);
    await send("From an old program", "old.bmp", bitmap(400), true);
    const old = () => seen("From an old program", "Image", [0.2, 0.2], [0.8, 0.2], [0.2, 0.8]);
    await expect.poll(old).toEqual(["blue", "green", "red"]);
  });

  it("a long screenshot can be read: it comes as a file, in full, and its sender knows", async () => {
    const { page } = ana.user;
    await pickFiles(ana.user, "Image", file("chat.png", await painter.corners(600, 9000, "image/png")));
    await page.getByText("chat.png goes as a file").waitFor();
    await sendPicked(ana.user, "All we said");
    const bubble = ben.user.bubble("All we said").getByRole("button", { name: /chat\.png/ });
    await bubble.filter({ hasText: "Download" }).click();
    await bubble.filter({ hasText: "Open" }).click();
    await expect.poll(() => ben.program.opened.length).toBe(1);
    const { size, colors } = await painter.look(readFileSync(ben.program.opened[0]!), [0.2, 0.2], [0.8, 0.8]);
    expect([size, colors]).toEqual([
      [600, 9000],
      ["red", "yellow"],
    ]);
  });

  it("an empty file is named, and holds back no other", async () => {
    const { page } = ana.user;
    const notes = ["one.txt", "two.txt"].map((name) => file(name, Buffer.from(name)));
    await pickFiles(ana.user, "File", notes[0]!, file("nothing.txt", Buffer.alloc(0)), notes[1]!);
    await page.getByText("nothing.txt: The file is empty").waitFor();
    await page.getByRole("button", { name: "Send 2" }).waitFor();
    await sendPicked(ana.user, "Both notes");
    await ben.user.page.getByText("two.txt").last().waitFor();
  });

  it("a phone's film stays in its album, and has a picture where the machine can make one", async () => {
    const photo = await painter.corners(640, 360);
    await pickFiles(ana.user, "Image", file("lake.jpg", photo), file("phone.mov", phoneFilm));
    await sendPicked(ana.user, "At the lake");
    const album = ben.user.bubble("At the lake");
    await album.getByRole("button", { name: "Image 1" }).waitFor();
    await album.getByRole("button", { name: "Play 2" }).waitFor();
    const { media } = newest();
    const document = media?._ === "messageMediaDocument" && media.document;
    expect(document && document._ === "document" && document.thumbs?.length).toBe(hasFfmpeg ? 1 : undefined);
  });
});
