/*
 * Sends photos and voice notes both ways and checks three things: which sizes are fetched, when
 * Telegram is told that something was seen or heard, and when a sent file leaves the temporary
 * folder. Incoming media are put together from samples and said by Ana, outgoing ones are pasted
 * into Bob's chat. The tests share one program, and the last two depend on their order, because
 * one ends it and the other starts it again.
 */
import { beforeAll, expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { pastePicture } from "../../support/pastePicture.ts";
import { addPhoto, newDocument, newPhoto } from "../methods/files.ts";
import { describeProgram } from "./describeProgram.ts";

/** In place of a time, Telegram says so that something is seen or heard once. */
const once = 0x7fffffff;
const picture = async (name: string) => Buffer.from(await sample(`${name}.jpg`).read());

describeProgram("files over the real library", ({ mia, account, others, ana, bob, club, program }) => {
  // This hook is registered before the one with which describeProgram starts the program, so the
  // photos are in the account by the time the library asks for them.
  beforeAll(async () => {
    account.people.get(ana.id)!.photos = [newPhoto(account, await picture("profile_photos/face-1"))];
    account.addMessage(ana, ana.id, "Look", { media: addPhoto(account, await picture("photos/aurora-0")) });
  });

  /** Which versions of photos the library has fetched. */
  const fetched = () =>
    new Set(
      account.asked.flatMap((call) =>
        call._ === "upload.getFile" && call.location._ === "inputPhotoFileLocation"
          ? call.location.thumb_size
          : [],
      ),
    );

  it("shows faces, and photos no larger than they are seen", async () => {
    await mia.row("Ana Lima").locator("img").waitFor();
    await mia.open("Ana Lima");
    const photo = mia.bubble("Look").getByRole("button", { name: "Image" });
    await photo.locator("img").waitFor();
    // The whole set is compared, so a "y" that was fetched for the bubble already wouldn't match.
    // It may join once the photo is opened.
    await expect.poll(fetched).toEqual(new Set(["m", "x"]));
    await photo.click();
    await expect.poll(fetched).toContain("y");
    await mia.page.keyboard.press("Escape");
  });

  // The seconds name the sample as well as the duration, so there has to be a file for them: 23
  // reads voice/voice23.ogg. Without `ttl_seconds` the note isn't limited to one hearing.
  const voiceNote = async (seconds: number, ttl_seconds?: number) => {
    const attributes = [{ _: "documentAttributeAudio", voice: true, duration: seconds }] as const;
    const sound = Buffer.from(await sample(`voice/voice${seconds}.ogg`).read());
    const document = newDocument(account, sound, "audio/ogg", attributes);
    return { media: { _: "messageMediaDocument", voice: true, document, ttl_seconds } as const };
  };

  it("tells who sent a voice note that it is heard", async () => {
    await mia.open("Big club");
    const note = others.say(club, ana.id, "", await voiceNote(23));
    await mia.page.getByRole("button", { name: "Play" }).click();
    await expect.poll(() => note.isOpened).toBe(true);
  });

  it("a voice note that can be heard once sounds to its end, and is gone then", async () => {
    await mia.open("Ana Lima");
    const note = others.say(ana, ana.id, "", await voiceNote(9, once));
    const bubble = mia.bubble("Plays once");
    await bubble.getByRole("button", { name: "Play" }).click();
    const position = async () => Number(await bubble.getByRole("slider").inputValue());
    // The sound has to be under way before the pause, which must not use the note up: Telegram
    // still has it as unheard, and the second Play takes it to its end.
    await expect.poll(position, { timeout: 8000 }).toBeGreaterThan(0.5);
    await bubble.getByRole("button", { name: "Pause" }).click();
    expect(note.isOpened).toBeFalsy();
    await bubble.getByRole("button", { name: "Play" }).click();
    await mia.bubbles.getByText("[Expired voice message]").waitFor();
    await expect.poll(() => note.isOpened).toBe(true);
  });

  it("a photo that can be seen once stays until it is closed, and is gone then", async () => {
    await mia.open("Ana Lima");
    const media = { ...addPhoto(account, await picture("photos/cake-0")), ttl_seconds: once };
    const photo = others.say(ana, ana.id, "", { media });
    await mia.page.getByRole("button", { name: "Can be seen once" }).click();
    const viewer = mia.page.getByRole("img", { name: "Image" }).last();
    await viewer.waitFor();
    await expect.poll(() => photo.isOpened).toBe(true);
    // Waited for again, now that Telegram knows of it: having been seen must not take the photo
    // away before Escape closes it.
    await viewer.waitFor();
    await mia.page.keyboard.press("Escape");
    await mia.bubbles
      .getByText(/expired/i)
      .last()
      .waitFor();
    expect(await mia.page.getByRole("button", { name: "Can be seen once" }).count()).toBe(0);
  });

  const sendPhoto = async () => {
    // Compared with what was newest before, so that a photo from an earlier test isn't taken for
    // this one.
    const before = bob.newest;
    await mia.open("Bob Bauer");
    await mia.field.click();
    await mia.page.evaluate(pastePicture);
    await mia.page.getByRole("dialog").last().getByRole("button", { name: /^Send/ }).last().click();
    await expect.poll(() => bob.newest).not.toBe(before);
  };

  it("a photo that arrived a moment ago leaves the temporary folder with the window", async () => {
    await sendPhoto();
    // The end has to wait for this entry. One file still lies in the folder then, and it is the
    // ending that removes it.
    await expect.poll(() => program.preferences).toContain("spentFiles");
    expect(program.temporaryFiles).toHaveLength(1);
    await program.end();
    expect(program.temporaryFiles).toEqual([]);
  });

  it("one of which the window never heard that it arrived leaves it at the next start", async () => {
    await program.start();
    await sendPhoto();
    // Here the program ends as soon as the account has the photo, without waiting for
    // "spentFiles", so clearing the folder is left to the next start.
    await program.end();
    await program.start();
    await expect.poll(() => program.temporaryFiles).toEqual([]);
  });
});
