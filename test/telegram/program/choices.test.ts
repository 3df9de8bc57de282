/*
 * Makes choices in the profile while the line is down, ends the program abruptly and starts it
 * again: the new name must still be shown. When the outage is over, name and photo have to arrive
 * in the account, while the username is refused and has to stay in its field for another try. The
 * helpers wait until a field or button is gone, so that one step has ended before the next begins.
 */
import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram(
  "what the user changes without a line, over the real library",
  ({ mia, program, account, telegram }) => {
    const me = account.people.get(account.me)!;
    // She holds the username that Mia picks later, which is why that choice is refused.
    account.addPerson({ id: 1003, firstName: "Cleo", username: "cleocruz" });
    const button = (name: string | RegExp) => mia.page.getByRole("button", { name }).last();
    const openProfile = async () => {
      await button("Mia").click();
      await button("Edit profile").click();
      await mia.page.getByText("Bio", { exact: true }).waitFor();
    };
    const choosePhoto = async () => {
      await button("Change avatar").click();
      // The waiting begins before the click, as an event that came earlier would be missed.
      const choosing = mia.page.waitForEvent("filechooser");
      await button(/^Photo avatar/).click();
      const buffer = Buffer.from(await sample("profile_photos/face-1.jpg").read());
      await (await choosing).setFiles({ name: "face.jpg", mimeType: "image/jpeg", buffer });
      await button("Done").click();
      await button("Done").waitFor({ state: "detached" });
    };
    const edit = async (row: RegExp, text: string) => {
      await button(row).click();
      const field = mia.page.getByRole("textbox").last();
      await field.fill(text);
      await field.press("Enter");
      await field.waitFor({ state: "detached" });
    };

    it("is there after a crash, arrives once it can, and what is refused can be changed", async () => {
      await openProfile();
      const outage = telegram.line.breakDown();
      await choosePhoto();
      await edit(/^First name/, "Mia Moreno");
      await edit(/^Username/, "cleocruz");
      // It is on the disk by then.
      await mia.page.waitForTimeout(1000);
      await program.end("abruptly");
      await program.start();
      await openProfile();
      await button("First name Mia Moreno").waitFor();
      outage.end();
      await mia.page.getByText(/Username unavailable/).waitFor();
      // The full name was typed into one field; what follows the space arrives as the last name.
      await expect.poll(() => me.lastName).toBe("Moreno");
      await expect.poll(() => me.photos?.length).toBe(1);
      await button(/^Username/).click();
      expect(await mia.page.getByRole("textbox").last().inputValue()).toBe("cleocruz");
    });
  },
);
