import { beforeAll, expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { addPhoto, newDocument, newPhoto } from "../methods/files.ts";
import { describeProgram } from "./describeProgram.ts";

const picture = async (name: string) => Buffer.from(await sample(`${name}.jpg`).read());

describeProgram("files over the real library", ({ mia, account, others, ana, club }) => {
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
    await expect.poll(fetched).toEqual(new Set(["m", "x"]));
    await photo.click();
    await expect.poll(fetched).toContain("y");
    await mia.page.keyboard.press("Escape");
  });

  it("tells who sent a voice note that it is heard", async () => {
    const attributes = [{ _: "documentAttributeAudio", voice: true, duration: 5 }] as const;
    const sound = Buffer.from(await sample("voice/voice23.ogg").read());
    const media = {
      _: "messageMediaDocument",
      voice: true,
      document: newDocument(account, sound, "audio/ogg", attributes),
    } as const;
    await mia.open("Big club");
    const note = others.say(club, ana.id, "", { media });
    await mia.page.getByRole("button", { name: "Play" }).click();
    await expect.poll(() => note.isOpened).toBe(true);
  });
});
