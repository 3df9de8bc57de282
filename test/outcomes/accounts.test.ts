import { expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { addDocument } from "../telegram/methods/files.ts";
import { Others } from "../telegram/Others.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Ears } from "./Ears.ts";

const [tune, note] = await Promise.all(
  ["music/tune.mp3", "voice/voice9.ogg"].map(async (name) => Buffer.from(await sample(name).read())),
);
/** Nothing ends by itself while a busy machine looks on. */
const longTune = Buffer.concat(Array.from({ length: 12 }, () => tune!));

describeOutcomes("two accounts in one program", ({ ana, chat, write }) => {
  const work = ana.telegram.addAccount({ id: 1003, firstName: "Ana", lastName: "Work", phone: "351999999" });
  const office = work.openChat("channel", 701, { title: "Office", isMegagroup: true }, [work.me]);
  for (const title of ["First song", "Next song"]) {
    const attributes = [{ _: "documentAttributeAudio", title, performer: "The Oars", duration: 96 }] as const;
    new Others(work).say(office, work.me, "", {
      media: addDocument(work, longTune, "audio/mpeg", [
        ...attributes,
        { _: "documentAttributeFilename", file_name: `${title}.mp3` },
      ]),
    });
  }
  const voice = addDocument(ana.account, note!, "audio/ogg", [
    { _: "documentAttributeAudio", voice: true, duration: 9 },
  ]);
  write(chat, "Listen to this", { media: { ...voice, voice: true } });

  it("music plays on while the other one is shown, also its next piece, and ends with its own account", async () => {
    const { user } = ana;
    const { page } = user;
    const ears = await Ears.at(page);
    const hears = (name: RegExp | undefined) =>
      expect.poll(async () => (await ears.only())?.name ?? "").toMatch(name ?? /^$/);
    const play = (message: string) => user.bubble(message).getByRole("button", { name: "Play" }).click();
    await user.changeAccount("Ana Lima", "Ana Work");
    await user.open("Office");
    await play("First song");
    await hears(/^First song/);

    await user.changeAccount("Ana Work", "Ana Lima");
    await ears.toEnd();
    await hears(/^Next song/);
    await user.open("Ben Bauer");
    await play("Listen to this");
    await hears(/\.oga$/);
    await ears.toEnd();
    await hears(/^Next song/);

    await page.getByRole("button", { name: "Ana Lima", exact: true }).first().click();
    await page.getByRole("button", { name: /Ana Work/ }).click({ button: "right" });
    await page.getByRole("menuitem", { name: "Log Out" }).click();
    await page.getByRole("alertdialog").getByRole("button", { name: "Log Out" }).click();
    await hears(undefined);
    await page.getByRole("region", { name: "Music" }).waitFor({ state: "detached" });
  });
});
