import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { smallTown } from "../smallTown.ts";
import { PhoneCall } from "../world/PhoneCall.ts";
import { Laptop } from "./Laptop.ts";
import type { Somebody } from "./Somebody.ts";

const minute = 60;
const hour = 60 * minute;

describe.skipIf(Laptop.isMissing)("a laptop", () => {
  describeLibrary("whose lid is closed", () => {
    const { telegram, account, others, ana } = smallTown();
    let laptop: Laptop;
    let mia: Somebody;
    beforeAll(async () => {
      laptop = new Laptop(telegram);
      laptop.program.user.pin = "1234";
      mia = await laptop.program.start();
      await mia.open("Ana Lima");
      await mia.bubble("Line 5").waitFor();
    });
    afterAll(() => laptop.dispose());

    const timeOf = ({ date }: { date: number }) => new Date(date * 1000).toISOString().slice(11, 16);

    it("no longer rings for whoever hung up meanwhile", async () => {
      const call = PhoneCall.from(account, ana, "zelk-1");
      await mia.page.getByRole("dialog").waitFor();
      await laptop.sleep(10 * minute, () => call.discard("missed"));
      await mia.unlock();
      await mia.page.getByRole("dialog").waitFor({ state: "detached" });
    });

    it.each([
      ["for a moment", minute, 0],
      ["for a night", 8 * hour, 0],
      ["until its clock is ten minutes late", 2 * hour, -10 * minute],
      ["until its clock is a year ahead", 30 * hour, 365 * 24 * hour],
    ])(
      "%s asks for the PIN, shows what was written and sends the first words once",
      async (when, seconds, ahead) => {
        await laptop.sleep(seconds, () => others.say(ana, ana.id, `Written ${when}`), ahead);
        await mia.unlock();
        const clock = await mia.page.evaluate(() => Date.now());
        expect(Math.abs(clock - Date.now() - ahead * 1000)).toBeLessThan(minute * 1000);
        // An Enter that comes before any other key still belongs to the PIN.
        await mia.field.pressSequentially(`Awake after ${when}`);
        await mia.field.press("Enter");
        await mia.bubble(`Written ${when}`).waitFor();
        await mia.seeSent(`Awake after ${when}`);
        expect(ana.messages.slice(-2).map(({ text }) => text)).toEqual([
          `Written ${when}`,
          `Awake after ${when}`,
        ]);
        // As Telegram has it, and without a date: that is today.
        const labels = (await mia.texts()).slice(-2).map((label) => label.split(", ")[1]);
        expect(labels).toEqual(ana.messages.slice(-2).map(timeOf));
      },
    );
  });
});
