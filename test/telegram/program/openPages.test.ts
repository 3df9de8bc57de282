import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { encodeJpeg } from "../../../simulator/media/encodeJpeg.ts";
import { Picture } from "../../../simulator/media/Picture.ts";
import { openSettings } from "../../outcomes/openSettings.ts";
import { addDocument, addPhoto } from "../methods/files.ts";
import { addForum } from "../world/addForum.ts";
import { everyRight } from "../world/ServerMember.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { now } from "../world/time.ts";
import { describeProgram } from "./describeProgram.ts";
import type { Somebody } from "./Somebody.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeProgram("a page that stays open", ({ mia, account, telegram, others, ana, bob, group, club }) => {
  /** Mia's other device, where each page is opened once all has changed. */
  const desk = new TelegramProgram(telegram);
  beforeAll(() => desk.start());
  afterAll(() => desk.stop());

  const { forum, short } = addForum(account, 701, [ana.id, bob.id]);
  const picnic = account.openChat("channel", 702, { title: "Picnic", isMegagroup: true }, [
    ana.id,
    account.me,
    bob.id,
  ]);
  picnic.members.set(account.me, { ...picnic.own!, role: "administrator", rights: everyRight });
  const names = "Cleo Dora Emil Finn Gina Hugo Ines Jona Kira Lars Mila Nico Olga Paul Rosa Sami".split(" ");
  const guests = names.map((firstName, index) => {
    account.addPerson({ id: 1100 + index, firstName });
    return 1100 + index;
  });
  const file = (name: string) => {
    const attributes = [{ _: "documentAttributeFilename", file_name: `${name}.pdf` }] as const;
    return { media: addDocument(account, Buffer.from(name), "application/pdf", attributes) };
  };
  const berries = Array.from({ length: 60 }, (_, index) => {
    const date = now() - 6000 + index * 60;
    const message = account.addMessage(picnic, ana.id, `Berry ${index}`, {
      ...file(`Recipe ${index}`),
      date,
    });
    message.isPinned = index % 4 !== 3;
    return message;
  });
  const cherry = account.addMessage(group, account.me, "Cherry");
  picnic.readInbox = picnic.newest!.id;

  const diary = account.openChat("channel", 703, { title: "Diary", isMegagroup: true }, [ana.id, account.me]);
  const media = addPhoto(account, Buffer.from(encodeJpeg(new Picture(60, 60))));
  const photos = Array.from({ length: 150 }, (_, day) =>
    account.addMessage(diary, ana.id, "", { media, date: now() - (200 - day) * 86_400 }),
  );
  const pests = ["Vic", "Will"].map((firstName, index) => {
    const pest = account.addPerson({ id: 1200 + index, firstName });
    account.addMessage(pest, pest.id, "Buy gold");
    return pest;
  });
  account.settings.blocked = [pests[0]!.id];

  const placeOf = (long: number) => {
    const geo = { _: "geoPoint", lat: 41, long, access_hash: 1n } as const;
    return { _: "messageMediaGeoLive", geo, period: 3600 } as const;
  };
  const walker = account.addMessage(club, ana.id, "", { media: placeOf(0) });
  club.readInbox = walker.id;

  let round = 0;
  /** What others do wherever Mia may be looking. They take their time, so that none of it shows only because of the rest. */
  const deeds: ((next: () => ServerMessage) => void)[] = [
    (next) => others.pin(picnic, next(), ana.id),
    (next) => others.unpin(picnic, next()),
    () => others.react(group, cherry, ana.id, ...(round % 2 ? ["👍"] : [])),
    () => {
      walker.media = placeOf(round);
      others.edit(club, walker, "");
    },
    () => {
      others.say(picnic, bob.id, `Plum ${round}`, file(`Plum ${round}`));
      others.say(forum, bob.id, `News ${round}`, { thread: forum.threadOf(short.id) });
    },
    () => {
      const [guest] = guests.splice(0, 1) as [number];
      for (const place of [picnic, group]) {
        others.manage(place, ana.id, (administration) => administration.add(guest));
        if (round > 1) others.manage(place, guest - 1, (administration) => administration.leave());
      }
    },
    (next) => others.remove(picnic, next()),
    () => {
      for (const [index, { id }] of pests.entries()) others.blockElsewhere(id, (round + index) % 2 === 0);
    },
    (next) => {
      const message = next();
      others.edit(picnic, message, `${message.text}, ripe`);
    },
    () => {
      for (const place of [picnic, group, forum])
        others.manage(place, ana.id, (administration) =>
          administration.rename(`${place.info.title!.replace(/ \d+$/, "")} ${round}`),
        );
    },
    () => {
      others.rename(ana.id, `Ana ${round}`);
      // Among those who are sorted by name he goes from one end to the other.
      others.rename(bob.id, `${round % 2 ? "Zed" : "Bob"} ${round}`);
    },
  ];
  const changeEverything = async () => {
    round += 1;
    for (const act of deeds) {
      act(() => berries.pop()!);
      await mia.page.waitForTimeout(300);
    }
  };

  const press = (user: Somebody, name: string | RegExp) =>
    user.page.locator("main:not([data-covered])").last().getByRole("button", { name }).first().click();
  const openInfo = async (user: Somebody, chat: { info: { title?: string } }) => {
    await user.open(chat.info.title!);
    await press(user, "Chat Info");
    await user.page.getByRole("button", { name: "Leave group" }).waitFor();
  };
  const pages: Record<string, (user: Somebody) => Promise<unknown>> = {
    "with who gave a reaction": async (user) => {
      await user.open(group.info.title!);
      await user.bubble("Cherry").waitFor();
      others.react(group, cherry, bob.id, "👍");
      await user.bubble("Cherry").getByRole("button", { name: /👍/ }).click({ button: "right" });
    },
    "with where somebody is": async (user) => {
      await user.open(club.info.title!);
      await user.bubbles.last().getByRole("button", { name: "Location" }).click();
      await user.page.getByRole("heading", { name: "Location", level: 2 }).waitFor();
    },
    "with a chat’s pinned messages": async (user) => {
      await openInfo(user, picnic);
      await press(user, "Pinned Messages");
    },
    "with a chat’s files": async (user) => {
      await openInfo(user, picnic);
      await press(user, "File");
    },
    "with what was found in a chat": async (user) => {
      await openInfo(user, picnic);
      await press(user, "Search chat history");
      await user.page.getByRole("searchbox").last().fill("berry");
      await user.page.getByRole("button", { name: /Berry/ }).first().waitFor();
    },
    "with the members of a large group": async (user) => {
      await openInfo(user, picnic);
      await press(user, /^Group members/);
    },
    "with the members whom a search finds": async (user) => {
      await openInfo(user, picnic);
      await press(user, /^Group members/);
      await user.page.getByRole("searchbox").last().fill("B");
      await expect.poll(() => user.page.getByRole("main").getByRole("option").count()).toBe(1);
    },
    "with the members of a small group": async (user) => {
      await openInfo(user, group);
      await press(user, /^Group members/);
    },
    "with what was done in a group": async (user) => {
      await openInfo(user, picnic);
      await press(user, "Manage group");
      await press(user, "Group Management Log");
      await user.page.getByRole("list", { name: "Group Management Log" }).waitFor();
    },
    "with the topics of a forum": async (user) => {
      await user.open(forum.info.title!);
      await user.page.getByRole("button", { name: "Topics", exact: true }).click();
    },
    "with what was found in all chats": async (user) => {
      await user.page.getByRole("button", { name: "Search", exact: true }).first().click();
      await user.page.getByRole("searchbox").last().fill("berry");
      await user.page.getByRole("tab", { name: "Message" }).click();
      await user.page.getByRole("main").getByRole("option").first().waitFor();
    },
    "with the files of all chats": async (user) => {
      await user.page.getByRole("button", { name: "Search", exact: true }).first().click();
      await user.page.getByRole("tab", { name: "File" }).click();
      await user.page.getByRole("main").getByRole("option").first().waitFor();
    },
    "that tells of a group": (user) => openInfo(user, picnic),
    "with those whom the user has blocked": async (user) => {
      await openSettings(user, "Privacy and security");
      await user.page.getByRole("button", { name: "Blocked users" }).click();
      await user.page.getByRole("button", { name: "Unblock" }).first().waitFor();
    },
  };
  /** What the page on top says, once that stays. */
  const wordsOf = async ({ page }: Somebody): Promise<string[]> => {
    const top = page.locator("main:not([data-covered]), [role=dialog]:visible").last();
    for (let before = ""; ; ) {
      const words = await top.innerText();
      if (words !== "" && words === before) return words.split(/\s*\n\s*/);
      before = words;
      await page.waitForTimeout(500);
    }
  };

  it("keeps each photo in its place while somebody looks further down", async () => {
    const { page } = mia;
    await openInfo(mia, diary);
    await press(mia, "Album");
    const album = page.getByRole("list", { name: "Photos & Videos" });
    const heightOfAlbum = () => album.evaluate((list) => list.clientHeight);
    const tiles = album.getByRole("button", { name: /^Image/ });
    /** By their dates. */
    const places = () =>
      tiles.evaluateAll((all) =>
        all.map((tile) => {
          const { x, y } = tile.getBoundingClientRect();
          return `${tile.getAttribute("aria-label")} at ${Math.round(x)}, ${Math.round(y)}`;
        }),
      );
    await tiles.first().hover();
    await page.mouse.wheel(0, 900);
    const height = await heightOfAlbum();
    await page.waitForTimeout(1000);
    const before = await places();
    const hasGrown = (isHigher: boolean) =>
      expect.poll(heightOfAlbum)[isHigher ? "toBeGreaterThan" : "toBe"](height);
    others.say(diary, ana.id, "", { media });
    others.say(diary, ana.id, "", { media });
    await hasGrown(true);
    expect(await places()).toEqual(before);
    others.remove(diary, ...photos.slice(-3));
    await hasGrown(false);
    expect(await places()).toEqual(before);
  });

  // Also when a test failed: what it left open would lie over the next one's chats.
  afterEach(async () => {
    for (const { page } of [mia, desk.user]) await page.keyboard.press("Escape");
  });

  it.each(Object.entries(pages))("%s says what it says when it is opened anew", async (_, open) => {
    await open(mia);
    const before = await wordsOf(mia);
    await changeEverything();
    await open(desk.user);
    const words = await wordsOf(desk.user);
    expect(words).not.toEqual(before);
    await expect.poll(() => wordsOf(mia), { timeout: 5000 }).toEqual(words);
  });
});
