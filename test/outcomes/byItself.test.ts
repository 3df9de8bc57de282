import { beforeAll, expect, it } from "vitest";
import { sample } from "../../simulator/media/sample.ts";
import { addDocument, addPhoto } from "../telegram/methods/files.ts";
import { sendScheduled } from "../telegram/methods/scheduled.ts";
import { sentLines } from "../telegram/web/summary.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";
import { makePoll } from "../telegram/world/ServerPoll.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

interface Told {
  readonly title: string;
  readonly body: string;
}

/** What the desktop would show, in place of the browser's own notifications. */
const recordNotifications = () => {
  const told: Told[] = [];
  Object.assign(window, { told });
  window.Notification = class extends EventTarget {
    static readonly permission = "granted";
    static readonly requestPermission = async () => "granted";
    constructor(title: string, { body = "" }: NotificationOptions = {}) {
      super();
      told.push({ title, body });
    }
    close() {}
  } as unknown as typeof Notification;
};

describeOutcomes(
  "what is kept for later, and what the program tells by itself",
  ({ ana, ben, group, chat, write }) => {
    const long = `${"Recipe ".repeat(28)}12🍰🍰🍰 and lemons`;
    let cake: Buffer;
    beforeAll(async () => {
      cake = Buffer.from(await sample("photos/cake-0.jpg").read());
    });

    it("messages put aside are found again, as they are by now", async () => {
      const { page } = ben.user;
      await ben.user.open("Picnic");
      for (const text of [long, "The bus leaves at nine", "A secret"]) {
        write(group, text);
        await ben.user.bubble(text.slice(0, 20)).waitFor();
        await ben.user.choose(text.slice(0, 20), "Read later");
        await page.getByText("Saved to Read later").last().waitFor();
      }
      await ana.user.open("Picnic");
      await ana.user.choose("The bus leaves at nine", "Edit");
      await ana.user.field.fill("The bus leaves at ten");
      await ana.user.field.press("Enter");
      await ben.user.bubble("The bus leaves at ten").waitFor();
      await ana.user.choose("A secret", "Delete");
      await ana.user.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
      await ben.user.bubble("A secret").waitFor({ state: "detached" });

      await page.getByRole("button", { name: "Ben Bauer" }).first().click();
      await page
        .getByRole("button", { name: /Read later/ })
        .last()
        .click();
      await page.getByText("A secret").click();
      await page.getByText("This message is no longer available").waitFor();
      await page.getByRole("button", { name: "Remove" }).last().click();
      await page.getByText("The bus leaves at").last().click();
      await ben.user.bubble("The bus leaves at ten").waitFor();
    });

    it("drafts wait on the other devices", async () => {
      await ben.user.open("Ana Lima");
      await ben.user.field.fill("Shall I bring\n两个盘子? 🍽️");
      const draft = () => ben.account.openChat("user", ana.account.me).draft;
      await expect.poll(() => draft()).toMatchObject({ message: "Shall I bring\n两个盘子? 🍽️" });
      await ben.user.field.fill("");
      await expect.poll(() => draft()).toBeUndefined();
    });

    const told = () => ben.user.page.evaluate(() => (window as unknown as { told: Told[] }).told);
    /** What Ben is told of a message while he is elsewhere. */
    const tells = async (write: () => unknown) => {
      const before = (await told()).length;
      write();
      await expect.poll(async () => (await told()).length).toBeGreaterThan(before);
      return (await told()).slice(before).map(({ title, body }) => `${title}: ${body}`);
    };

    it("scheduled messages arrive when their time comes, and reminders ring", async () => {
      const { page } = ben.user;
      await page.addInitScript(recordNotifications);
      await page.reload();
      await ben.user.comeIn();
      const schedule = async (chatName: string, text: string) => {
        await ben.user.open(chatName);
        await ben.user.field.fill(text);
        await page.getByRole("button", { name: "Schedule message" }).last().click();
        await page.getByRole("button", { name: "Schedule", exact: true }).click();
      };
      const comes = async (place: ServerChat) => {
        await expect.poll(() => place.scheduled.length).toBe(1);
        const [waiting] = place.scheduled;
        ben.account.tell(...sendScheduled(ben.account, place, waiting!.id));
      };
      await ana.user.open("Ben Bauer");
      await schedule("Ana Lima", "Happy birthday!\n生日快乐 🎂");
      await comes(ben.account.openChat("user", ana.account.me));
      await ana.user.bubble("生日快乐").waitFor();
      await ben.user.bubble("生日快乐").waitFor();

      await page.getByRole("button", { name: "Ben Bauer" }).first().click();
      await page.getByRole("button", { name: "Saved Messages" }).last().click();
      await ben.user.field.fill("Buy lemons");
      await page.getByRole("button", { name: "Schedule message" }).last().click();
      await page.getByRole("button", { name: "Schedule", exact: true }).click();
      await expect.poll(() => ben.account.savedMessages.scheduled.length).toBe(1);
      await ben.user.turnTo(false);
      expect(await tells(() => void comes(ben.account.savedMessages))).toEqual([
        "Saved Messages: Buy lemons",
      ]);
      await ben.user.turnTo(true);
    });

    it("notifications say what came, and cover what their writer covered", async () => {
      await ben.user.turnTo(false);
      const file = [{ _: "documentAttributeFilename", file_name: "Route to the lake.pdf" }] as const;
      const from_id = { _: "peerUser", user_id: ben.account.me } as const;
      const spoiler = [{ _: "messageEntitySpoiler", offset: 18, length: 4 }] as const;
      const media = addPhoto(ana.account, cake);
      const poll = makePoll(9, { question: "When do we meet?", answers: ["At nine", "At ten"] });
      const document = addDocument(ana.account, Buffer.from("%PDF"), "application/pdf", file);
      const messages: [string, string, Parameters<typeof write>[2]?][] = [
        ["Ana Lima: The surprise is a •••", "The surprise is a boat", { entities: spoiler }],
        ["Ana Lima: Two lines 我们在湖边 🍰", "Two lines\n我们在湖边 🍰"],
        ["Ana Lima: [Image]", "", { media }],
        ["Ana Lima: The lake", "The lake", { media }],
        ["Ana Lima: [File] Route to the lake.pdf", "", { media: document }],
        ["Ana Lima: [Poll]", "", { poll }],
        ["Ana Lima: Late again", "Late again", { forwarded: { _: "messageFwdHeader", from_id, date: 1 } }],
      ];
      for (const [words, text, more] of messages)
        expect(await tells(() => write(chat, text, more))).toEqual([words]);
      await ben.user.turnTo(true);
    });

    const openSettings = async (...path: string[]) => {
      const { page } = ben.user;
      await page.getByRole("button", { name: "Ben Bauer" }).first().click();
      await page.getByRole("button", { name: "Settings" }).last().click();
      for (const name of path) await page.getByRole("button", { name }).last().click();
    };
    const leaveSettings = async () => {
      await ben.user.page.reload();
      await ben.user.comeIn();
    };

    it("notifications keep quiet about the words where their user wants it", async () => {
      await openSettings("Message notifications");
      await ben.user.page.getByRole("switch", { name: "Notification preview" }).first().click();
      await leaveSettings();
      await ben.user.turnTo(false);
      expect(await tells(() => write(chat, "Between us"))).toEqual(["Ana Lima: New message"]);
      await ben.user.turnTo(true);
    });

    it("messages with unwanted words are neither seen nor told nor summarised", async () => {
      const { page } = ben.user;
      await openSettings("Privacy and security", "Keyword Blocker");
      await page.getByPlaceholder("Enter keyword").fill("casino");
      await page.getByPlaceholder("Enter keyword").press("Enter");
      await leaveSettings();
      await ben.user.turnTo(false);
      const before = (await told()).length;
      write(group, "Come to the CASINO tonight");
      expect(await tells(() => write(group, "Who comes to the lake?"))).toEqual([
        "Picnic: Who comes to the lake?",
      ]);
      expect(await told()).toHaveLength(before + 1);
      await ben.user.turnTo(true);
      await ben.user.open("Picnic");
      await ben.user.bubble("Who comes to the lake?").waitFor();
      expect(await ben.user.bubble("CASINO").count()).toBe(0);
      await page.getByRole("button", { name: "Chat summary" }).last().click();
      await page.getByText("What the chat was about").waitFor();
      const lines = sentLines(ben.program.web.askedOf("summary").at(-1)!);
      expect(lines.at(-1)).toBe("Who comes to the lake?");
      expect(lines.join()).not.toContain("CASINO");
      await page.keyboard.press("Escape");
    });

    it("photos come in full by themselves only where their user wants it", async () => {
      const sizes = (photo: ReturnType<typeof addPhoto>) =>
        ben.account.asked.flatMap((call) =>
          // What the disk has already is only compared.
          (call._ === "upload.getFile" || call._ === "upload.getFileHashes") &&
          call.location._ === "inputPhotoFileLocation" &&
          call.location.id === photo.photo.id
            ? call.location.thumb_size
            : [],
        );
      const send = async (text: string) => {
        const media = addPhoto(ana.account, cake);
        write(group, text, { media });
        await ben.user.bubble(text).locator("img").last().waitFor();
        return media;
      };
      await ben.user.open("Picnic");
      const first = await send("First view");
      await expect.poll(() => sizes(first)).toContain("x");
      expect(sizes(first)).not.toContain("y");
      await openSettings("General");
      await ben.user.page.getByRole("switch", { name: /Wi-?Fi/i }).click();
      await leaveSettings();
      await ben.user.open("Picnic");
      const second = await send("Second view");
      await expect.poll(() => sizes(second)).toContain("y");
    });

    it("clean mode leaves the words alone, and takes away what is around them", async () => {
      const { page } = ben.user;
      await page.getByText("Group owner").last().waitFor();
      await openSettings("Privacy and security", "Clean Mode");
      await page.getByRole("switch", { name: "Clean Mode" }).click();
      await page.getByRole("button", { name: "Turn on" }).click();
      await leaveSettings();
      await ben.user.open("Picnic");
      await ben.user.bubble("Second view").waitFor();
      expect(await page.getByText("Group owner").count()).toBe(0);
    });
  },
);
