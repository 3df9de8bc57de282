import { expect, it } from "vitest";
import { describeProgram } from "../telegram/program/describeProgram.ts";
import { Painter } from "./Painter.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const painter = new Painter();

describeProgram("who leads a group and a channel", ({ account, ana, bob, mia }) => {
  const choir = account.openChat(
    "channel",
    701,
    { title: "Choir", isMegagroup: true, username: "choir_on_tuesdays" },
    [account.me, ana.id, bob.id],
  );
  const plants = account.openChat("channel", 702, { title: "Plants", username: "mias_plants" }, [account.me]);
  for (const chat of [choir, plants]) account.addMessage(chat, account.me, "Welcome");

  /** Under which name Telegram got the messages with these texts. */
  const writers = (from: number) =>
    choir.messages
      .slice(from)
      .map(
        ({ from, text }) =>
          `${from === account.me ? "Mia" : from === plants.writerId ? "Plants" : from}: ${text}`,
      );
  const speakAs = async (name: string) => {
    await mia.page
      .getByRole("button", { name: /^Send as/ })
      .last()
      .click();
    await mia.page.getByRole("dialog").getByRole("button", { name }).click();
  };

  it("sends all photos under the name that was chosen as they were sent", async () => {
    await mia.open("Choir");
    const before = choir.messages.length;
    await speakAs("Plants");
    const buffer = await painter.corners(3000, 2000);
    await pickFiles(
      mia,
      "Image",
      ...[1, 2, 3, 4].map((index) => ({ name: `${index}.jpg`, mimeType: "image/jpeg", buffer })),
    );
    await sendPicked(mia, "For sale");
    await speakAs("Mia");
    await mia.send("My own words");
    await expect
      .poll(() => writers(before), { timeout: 20_000 })
      .toEqual(["Plants: For sale", "Plants: ", "Plants: ", "Plants: ", "Mia: My own words"]);
    await mia.page.getByRole("button", { name: "Send as Mia" }).waitFor();
  });

  it("tries again under the name that stood there the first time", async () => {
    const before = choir.messages.length;
    await speakAs("Plants");
    choir.refusal = { code: 400, text: "MESSAGE_EMPTY" };
    await mia.send("Cuttings on Friday");
    await mia.seeRefusal("Cuttings on Friday");
    choir.refusal = undefined;
    await speakAs("Mia");
    await mia.choose("Cuttings on Friday", "Try Again");
    await mia.send("I bring cake");
    await expect.poll(() => writers(before)).toEqual(["Plants: Cuttings on Friday", "Mia: I bring cake"]);
    await mia.page.getByRole("button", { name: "Send as Mia" }).waitFor();
    expect(choir.sendAs).toBe(account.savedMessages);
  });
});
