import { readFileSync } from "node:fs";
import { basename } from "node:path";
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import { addDocument, addPhoto } from "../telegram/methods/files.ts";
import { sentLines, summaryService } from "../telegram/web/summary.ts";
import { makePoll } from "../telegram/world/ServerPoll.ts";
import { now } from "../telegram/world/time.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

describeOutcomes("summaries", ({ ana, ben, group, chat, write }) => {
  const picture = async (name: string) => Buffer.from(await sample(`photos/${name}.jpg`).read());
  beforeAll(async () => {
    write(group, "Long ago", { date: now() - 3 * 86_400 });
    write(group, "Who brings the cake on Saturday?\nAnd the plates? 🍰");
    write(group, "قالت روزا إن الطقس سيكون جميلا");
    write(group, "我们在公园的湖边见面");
    write(group, "The lake", { media: addPhoto(ana.account, await picture("aurora-0")) });
    write(group, "", { media: addPhoto(ana.account, await picture("cake-0")) });
    for (const text of ["Three views", "", ""])
      write(group, text, { albumId: 77n, media: addPhoto(ana.account, await picture("cake-0")) });
    const sound = Buffer.from(await sample("voice/voice9.ogg").read());
    const attributes = [{ _: "documentAttributeAudio", voice: true, duration: 9 }] as const;
    const voice = addDocument(ana.account, sound, "audio/ogg", attributes);
    write(group, "", { media: { ...voice, voice: true } });
    write(group, "What the doctor said", { media: { ...voice, voice: true } });
    const file = [{ _: "documentAttributeFilename", file_name: "Route to the lake.pdf" }] as const;
    write(group, "", { media: addDocument(ana.account, Buffer.from("%PDF"), "application/pdf", file) });
    write(group, "", {
      poll: makePoll(9, { question: "When do we meet?", answers: ["At nine", "At ten, with Rosa"] }),
    });
    const from_id = { _: "peerUser", user_id: ben.account.me } as const;
    write(group, "The bus is late again", { forwarded: { _: "messageFwdHeader", from_id, date: now() } });
    write(group, "The surprise is a boat", {
      entities: [{ _: "messageEntitySpoiler", offset: 18, length: 4 }],
    });
    write(group, "", {
      media: { _: "messageMediaGeo", geo: { _: "geoPoint", lat: 1, long: 2, access_hash: 1 } },
    });
    write(group, "", {
      media: {
        _: "messageMediaContact",
        phone_number: "49",
        first_name: "Rosa",
        last_name: "Luz",
        vcard: "",
        user_id: 0,
      },
    });
  });

  const asked = () => ben.program.web.askedOf("summary");
  const sheet = () => ben.user.page.getByRole("dialog").last();
  const openSheet = async () => {
    await ben.user.page.getByRole("button", { name: "Chat summary" }).last().click();
    await sheet().getByText("What the chat was about").waitFor();
  };
  const closeSheet = async () => {
    await ben.user.page.keyboard.press("Escape");
    await sheet().waitFor({ state: "detached" });
  };
  const reply = [
    "Title: 周六在湖边野餐，罗莎带蛋糕 🍰",
    "1. Ana bakes the cake, and somebody has to fetch the plates from Rosa’s cellar before the bus leaves at half past nine, or everybody eats with their hands",
    "2. قالت روزا إن الطقس سيكون جميلا في نهاية الأسبوع",
    "3. 大家十点在公园的湖边见面",
    "Todo: Find the plates 👩‍👩‍👧",
  ];

  it("are made of what was said", async () => {
    await ben.user.open("Picnic");
    await openSheet();
    expect(sentLines(asked()[0]!)).toEqual([
      "Hello Ben",
      "Who brings the cake on Saturday? And the plates? 🍰",
      "قالت روزا إن الطقس سيكون جميلا",
      "我们在公园的湖边见面",
      "The lake",
      "[Image]",
      "Three views",
      "[Voice]",
      "What the doctor said",
      "[File] Route to the lake.pdf",
      "[Poll] When do we meet? At nine / At ten, with Rosa",
      "The bus is late again",
      "The surprise is a •••",
      "[Location]",
      "[Contact Card]",
    ]);
  });

  it("cost nothing when they are looked at again, and reach as far as their user wants", async () => {
    await closeSheet();
    await openSheet();
    expect(asked()).toHaveLength(1);
    ben.program.web.services.summary = summaryService({ says: reply.join("\n") });
    await sheet().getByRole("radio", { name: "7 days" }).click();
    await sheet().getByText("周六在湖边野餐").waitFor();
    expect(asked()[1]!.body).toContain("Time range: 7 days");
    expect(sentLines(asked()[1]!)).toContain("Long ago");
  });

  /** What another program finds there. */
  const picturesIn = (page: Page) => {
    const look = async (path: string) => {
      const address = `data:image/png;base64,${readFileSync(path, "base64")}`;
      const { width, isDark } = await page.evaluate(async (source) => {
        const picture = Object.assign(new Image(), { src: source });
        await picture.decode();
        const ink = new OffscreenCanvas(1, 1).getContext("2d")!;
        ink.drawImage(picture, -picture.width / 2, 10 - picture.height);
        return { width: picture.width, isDark: ink.getImageData(0, 0, 1, 1).data[1]! < 128 };
      }, address);
      return `${basename(path)}: ${width} wide, ${isDark ? "dark" : "light"}`;
    };
    return Promise.all(ben.program.savedPictures.map(look));
  };

  it("go to the clipboard, to another chat and to the user's pictures", async () => {
    const { page } = ben.user;
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await sheet().getByRole("button", { name: "Copy" }).click();
    const text = [
      "周六在湖边野餐，罗莎带蛋糕 🍰",
      "Picnic · 7 days",
      "",
      ...reply.slice(1, 4),
      "",
      "→ Find the plates 👩‍👩‍👧",
      "",
      "—— Summarized with Zelk",
    ].join("\n");
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(text);

    await sheet().getByRole("button", { name: "Forward" }).click();
    await page.getByRole("listbox", { name: "Forward to" }).getByText("Ana Lima").click();
    await expect.poll(() => chat.newest?.text).toBe(text);
    expect(chat.newest).toMatchObject({ from: ben.account.me });

    await page.getByRole("button", { name: "Image" }).last().click();
    await page.getByText("Share image saved").waitFor();
    expect(await picturesIn(page)).toEqual(["zelk-summary-Picnic.png: 1080 wide, light"]);

    await page.emulateMedia({ colorScheme: "dark" });
    await page.setViewportSize({ width: 360, height: 800 });
    await page.getByRole("button", { name: "Image" }).last().click();
    await expect.poll(() => picturesIn(page)).toContain("zelk-summary-Picnic (2).png: 1080 wide, dark");
    await page.emulateMedia({ colorScheme: "light" });
    await page.setViewportSize({ width: 1280, height: 800 });
  });

  it("come from the service that their user sets, with the key that it wants", async () => {
    const { page } = ben.user;
    ben.program.web.services.summary = summaryService({ key: "sk-mine" });
    await page.getByRole("button", { name: "Refresh" }).click();
    await page.getByText("Add an API key in Smart summary settings first.").waitFor();
    await page.getByRole("button", { name: "Open settings" }).click();
    await page.getByLabel("API key").fill("sk-mine");
    await page.getByLabel("Model").fill("small-model");
    await page.getByRole("button", { name: "Back" }).last().click();
    await sheet().getByText("What the chat was about").waitFor();
    const { headers, body } = asked().at(-1)!;
    expect([headers.authorization, JSON.parse(body).model]).toEqual(["Bearer sk-mine", "small-model"]);
    await closeSheet();
  });

  const atMidnight = async () => {
    const { page } = ana.user;
    await page.getByRole("button", { name: "Chat summary" }).last().click();
    await page.getByText("Scheduled summary").click();
    await page.getByRole("switch", { name: "Auto-send daily summary image" }).click();
    await page.getByRole("button", { name: /Send time/ }).click();
    const hour = page.getByRole("spinbutton").first();
    await hour.waitFor();
    for (let steps = 21; steps > 0; steps--) await hour.press("ArrowUp");
    await page.getByRole("button", { name: "Done" }).last().click();
  };

  /** Without a chat in it, the service is only asked whether it wants a key. */
  const questions = () => ana.program.web.askedOf("summary").filter(({ body }) => body.includes("Messages:"));
  const posts = () => group.messages.filter(({ text }) => text.startsWith("Daily summary"));

  it("are posted once a day, and paid once, though the program starts anew meanwhile", async () => {
    const answer = new Deferred<void>();
    const { web } = ana.program;
    web.services.summary = summaryService({ says: reply.join("\n"), after: answer.promise });
    await ana.user.open("Picnic");
    await atMidnight();
    await expect.poll(questions).toHaveLength(1);
    await ana.user.page.reload();
    await ana.user.comeIn();
    answer.resolve();
    // The program looks again whenever its user does.
    await expect
      .poll(async () => {
        await ana.user.turnTo(false);
        await ana.user.turnTo(true);
        return posts().length;
      })
      .toBe(1);
    await ben.user.open("Picnic");
    await ben.user.pressInMessages("End");
    const post = ben.user.bubble("Daily summary · Past 24 hours");
    await post.waitFor();
    const picture = post.getByRole("button", { name: "Image" }).locator("img").last();
    const shapes = () =>
      picture.evaluate((image: HTMLImageElement) => [
        image.naturalWidth / image.naturalHeight,
        image.clientWidth / image.clientHeight,
      ]);
    // All of it is in view.
    await expect.poll(async () => (await shapes()).map((ratio) => ratio.toFixed(1))).toEqual(["1.7", "1.7"]);
    expect([questions().length, posts().length]).toEqual([1, 1]);
  });
});
