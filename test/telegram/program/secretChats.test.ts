import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { SecretChat } from "../world/SecretChat.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram(
  "a secret chat over the real library",
  ({ mia, program, account, others, ana, bob, club }) => {
    it("waits for the other side, outlives new keys and restarts, and ends for both", async () => {
      const sees = (text: string) => mia.page.getByText(text).first().waitFor();
      // Not even screen readers find it.
      const isGone = (text: string) => expect.poll(() => mia.page.getByText(text).count()).toBe(0);
      await mia.open("Ana Lima");
      await mia.page.getByRole("button", { name: "Ana Lima" }).last().click();
      await mia.page.getByText("Start secret chat").click();
      await sees("Waiting for the other side");
      await expect.poll(() => account.secretChats.length).toBe(1);
      const secret = account.secretChats[0]!;
      secret.accept();
      await isGone("Waiting for the other side");
      await mia.page.getByRole("heading", { name: "Ana Lima Secret chat", level: 1 }).waitFor();
      await mia.send("Only for you");
      await expect
        .poll(() => secret.heard)
        .toContainEqual(expect.objectContaining({ message: "Only for you" }));
      await mia.bubble("Only for you").getByText("Only for you").click({ button: "right" });
      await mia.page.getByRole("menuitem").first().waitFor();
      const offered = await mia.page.getByRole("menuitem").allInnerTexts();
      expect(offered).toEqual(["Copy", "Select text", "Quote", "Select multiple", "Delete"]);
      await mia.page.keyboard.press("Escape");

      secret.showPhoto(Buffer.from(await sample("photos/cake-0.jpg").read()), { message: "For you, too" });
      await mia.bubble("For you, too").waitFor();
      await mia.open("Big club");
      others.say(club, ana.id, "Pass it on");
      await mia.choose("Pass it on", "Forward");
      const choices = mia.page.getByRole("main").getByRole("option", { name: "Ana Lima" });
      await expect.poll(() => choices.count()).toBe(2);
      await choices.filter({ has: mia.page.getByRole("img", { name: "Secret chat" }) }).waitFor();
      await mia.page.keyboard.press("Escape");
      await mia.page.getByRole("option", { name: "Ana Lima, Secret chat" }).click();
      secret.renewKey();
      secret.say("Gone soon", { ttl: 3 });
      await mia.bubble("Gone soon").waitFor();
      await isGone("Gone soon");
      // The library may keep its answer to the new key until something else happens in the chat.
      secret.say("Still there?");
      await mia.bubble("Still there?").waitFor();
      await expect
        .poll(() => secret.heard)
        .toContainEqual(
          expect.objectContaining({
            action: expect.objectContaining({ _: "decryptedMessageActionAcceptKey" }),
          }),
        );

      await program.end();
      await program.start();
      await mia.open("Ana Lima");
      await mia.bubble("Only for you").waitFor();
      secret.say("Welcome back");
      await mia.bubble("Welcome back").waitFor();
      secret.close(true);
      await sees("This secret chat has ended");
      await isGone("Only for you");
    });

    it("tells neither Telegram nor a service where a place in it is", async () => {
      const secret = SecretChat.from(account, bob);
      const chat = mia.page.getByRole("option", { name: "Bob Bauer, Secret chat" });
      await chat.waitFor();
      secret.say("", { media: { _: "decryptedMessageMediaGeoPoint", lat: 38.7139, long: -9.1334 } });
      await chat.click();
      await mia.bubbles.last().getByRole("button", { name: "Location" }).click();
      await mia.page.getByText("38.713900, -9.133400").waitFor();
      await expect.poll(() => program.web.askedOf("mapTiles").length).toBeGreaterThan(0);
      expect(account.asked.filter(({ _ }) => _ === "upload.getWebFile")).toEqual([]);
      expect(program.web.askedOf("geocoding")).toEqual([]);
    });
  },
);
