/*
 * Ana sends documents, a film and a voice message, and Ben opens or plays them. Documents pass
 * through `send` and `opened`, which hands back the name and bytes another program would get; film
 * and voice are judged by what the players show. The tests build on one another: the same report
 * is sent twice, and the last test looks for the PDF and the film that earlier ones sent.
 */
import { existsSync, readFileSync, statSync } from "node:fs";
import { basename } from "node:path";
import { beforeEach, expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { closeSettings, openSettings } from "./openSettings.ts";
import { Painter } from "./Painter.ts";
import { pickFiles, sendPicked } from "./pickFiles.ts";

const painter = new Painter();
const read = async (name: string) => Buffer.from(await sample(name).read());

/** Larger than what Telegram sends in one part. */
const report = Buffer.concat([Buffer.from("%PDF-1.4\n"), Buffer.alloc(300_000, "Zeile 7, 你好\n")]);

describeOutcomes("files", ({ ana, ben }) => {
  // Tests leave the pages in other places, such as a chat's info, so both chats are opened anew
  // each time.
  beforeEach(async () => {
    await Promise.all([ana.user.open("Ben Bauer"), ben.user.open("Ana Lima")]);
  });

  async function send(caption: string, name: string, mimeType: string, buffer: Buffer) {
    await pickFiles(ana.user, "File", { name, mimeType, buffer });
    await sendPicked(ana.user, caption);
  }

  /** Ben opens the file of a message with another program: its name and its content there. */
  async function opened(caption: string) {
    // The count is taken before the clicks, so that one more entry means this file was opened; the
    // last path could otherwise be that of an earlier file.
    const { length } = ben.program.opened;
    const file = ben.user.bubble(caption).getByRole("button", { name: /\.\w+/ });
    // The same button offers first "Download" and then "Open", and each click waits for its word.
    // The file must therefore not have been fetched yet when `opened` is called.
    await file.filter({ hasText: "Download" }).click();
    await file.filter({ hasText: "Open" }).click();
    await expect.poll(() => ben.program.opened.length).toBe(length + 1);
    const path = ben.program.opened.at(-1)!;
    return { name: basename(path), content: readFileSync(path) };
  }

  it("are what another program opens, and still have a name", async () => {
    await send("The report", "Bericht Nr. 7, März (Kopie) 你好.pdf", "application/pdf", report);
    const { name, content } = await opened("The report");
    expect(name).toBe("Bericht Nr. 7, März (Kopie) 你好.pdf");
    expect(content.equals(report)).toBe(true);
    // The byte order mark, the Windows line end and the Arabic letters would show any change of
    // encoding or line ends, as the bytes are compared.
    const note = Buffer.from("\ufeffZeile 1\r\nمرحبا\n");
    await send("A note", "../a #strange; 'name' $(x) %20.txt", "text/plain", note);
    const strange = await opened("A note");
    // The name that arrives must begin with a letter, digit or underscore, so the leading dots of
    // "../a" are gone, while "name" and the ending remain.
    expect(strange.name).toMatch(/^\w.*name.*\.txt$/);
    expect(strange.content.equals(note)).toBe(true);
  });

  it("can be opened when the same one comes again", async () => {
    await send("Once more", "Bericht.pdf", "application/pdf", report);
    // These are the bytes of the first test's report under another name, and they must again be
    // offered for download and opened.
    expect((await opened("Once more")).content.equals(report)).toBe(true);
  });

  it("can't be changed where that would be lost, and come again once the cache was cleared", async () => {
    await send("To be corrected", "Minutes.txt", "text/plain", Buffer.from("We met in May"));
    await opened("To be corrected");
    const path = ben.program.opened.at(-1)!;
    // 0o222 picks the write permissions of owner, group and others. Mode 0o444 gives 0, while
    // 0o644 would leave 0o200 and fail.
    expect(statSync(path).mode & 0o222).toBe(0);
    await openSettings(ben.user, "General");
    await ben.user.page.getByRole("button", { name: "Clear cache" }).click();
    await expect.poll(() => existsSync(path)).toBe(false);
    await closeSettings(ben.user);
    await ben.user.open("Ana Lima");
    // This call finds "Download" again because the cached file is gone, and so proves that the
    // content is fetched a second time.
    expect(String((await opened("To be corrected")).content)).toBe("We met in May");
    await ben.user.choose("To be corrected", "Forward");
    await ben.user.page.getByRole("listbox", { name: "Forward to" }).getByText("Ana Lima").click();
    // Ana's own message has the same caption; the label with Ben's name singles out the one he
    // forwarded.
    await ana.user
      .bubble("To be corrected")
      .and(ana.user.page.getByLabel(/Ben Bauer/))
      .waitFor();
  });

  it("are films that play, with their length and a picture", async () => {
    const film = await read("videos/sailing.mp4");
    const { page } = ben.user;
    await pickFiles(ana.user, "Image", { name: "Segeln.mp4", mimeType: "video/mp4", buffer: film });
    await sendPicked(ana.user, "We sail");
    const bubble = ben.user.bubble("We sail");
    await bubble.getByText("0:08").waitFor();
    const picture = bubble.getByRole("button", { name: "Play" });
    // Not below the message field.
    await picture.evaluate((element) => element.scrollIntoView({ block: "center" }));
    // The moon in a dark sky.
    const colors = async () =>
      (await painter.look(await picture.screenshot(), [0.676, 0.31], [0.05, 0.08])).colors;
    // The first point lies on the moon and the second in the sky. Polling allows for a picture
    // that is drawn later than its button.
    await expect.poll(colors).toEqual(["white", "black"]);
    await picture.click();
    const state = () =>
      page.evaluate(() => {
        // The running time is reduced to whether it has passed one second, so that the state can
        // be compared with a fixed object.
        const { duration, videoWidth, videoHeight, currentTime, muted } = document.querySelector("video")!;
        return { duration, videoWidth, videoHeight, muted, isPlaying: currentTime > 1 };
      });
    const playing = { duration: 8, videoWidth: 640, videoHeight: 360, muted: false, isPlaying: true };
    await expect.poll(state).toEqual(playing);
    await page.keyboard.press("Escape");
    await page.locator("video").waitFor({ state: "detached" });
  });

  it("are voices that are heard as long as somebody spoke", async () => {
    const { page } = ana.user;
    await page.getByTitle("Voice", { exact: true }).click();
    const button = (await page.getByRole("button", { name: "Hold to talk" }).boundingBox())!;
    await page.mouse.move(button.x + button.width / 2, button.y + button.height / 2);
    // Recording lasts as long as the button is held, so the mouse stays down until the page shows
    // three seconds.
    await page.mouse.down();
    await page.getByText("0:03", { exact: true }).waitFor();
    await page.mouse.up();
    const voice = ben.user.bubbles.filter({ has: ben.user.page.getByRole("slider") }).last();
    // Letting go takes a moment after 0:03 appears, so the recording may have reached four
    // seconds.
    await voice.getByText(/^0:0[34]$/).waitFor();
    await voice.getByRole("button", { name: "Play" }).click();
    await voice.getByText("0:02", { exact: true }).waitFor();
    const sent = ana.account.openChat("user", ben.account.me).newest!;
    // Playing the voice on Ben's side must mark the message as opened in Ana's account.
    await expect.poll(() => sent.isOpened).toBe(true);
  });

  it("stand where one looks for their kind", async () => {
    const { page } = ben.user;
    await ana.user.send("Read https://example.org/lake");
    await ben.user.bubble("Read https").waitFor();
    await page.getByTitle("Chat Info").click();
    const look = async (kind: string, text: string) => {
      await page.getByRole("button", { name: kind, exact: true }).click();
      // The same text may also stand in places that are hidden at the moment, and those don't
      // count.
      await page.getByText(text).filter({ visible: true }).last().waitFor();
      await page.getByRole("button", { name: "Back" }).last().click();
    };
    await look("File", "Bericht.pdf");
    await look("Videos", "0:08");
    await page.getByRole("button", { name: "Back" }).last().click();
  });
});
