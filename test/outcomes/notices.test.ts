/*
 * Sets mutes and previews as a user would, then writes one message to each of three chats and
 * checks which of them are told of, and in what words. The page's notifications are replaced
 * before the program starts by a class that records them on the window. The settings have to be
 * made first, since the messages are judged by them on arrival.
 */
import { expect, it } from "vitest";
import { Others } from "../telegram/Others.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { closeSettings, openSettings } from "./openSettings.ts";

type Told = readonly [title: string, body: string];

/** Runs in the page, in place of the desktop's notifications: it keeps what they say. */
function keepNotifications(): void {
  // The function is sent to the page as source, so it can use nothing from this file at run time;
  // types don't matter there.
  const told: Told[] = [];
  class Kept {
    /**
     * The permission counts as granted from the start, so no dialog of the browser gets in the
     * way.
     */
    static readonly permission = "granted";
    static readonly requestPermission = async () => "granted";
    constructor(title: string, { body = "" }: NotificationOptions) {
      told.push([title, body]);
    }
    close() {}
  }
  Object.assign(window, { Notification: Kept, told });
}

describeOutcomes("notifications", ({ ana, ben, group, chat, write }) => {
  const choir = ana.account.openChat("channel", 602, { title: "Choir", isMegagroup: true }, [
    ana.account.me,
    ben.account.me,
  ]);
  new Others(ana.account).say(choir, ana.account.me, "Hello choir");

  it("tell of what the user didn't mute, and no more of it than they want", async () => {
    const { page } = ben.user;
    await page.addInitScript(keepNotifications);
    await page.reload();
    await ben.user.comeIn();
    const toggleMute = async (name: string, isOn: boolean) => {
      await ben.user.open(name);
      await page.getByRole("button", { name: "Chat Info" }).last().click();
      // Looks for the switch in its opposite state, so a chat that already is as wished makes this
      // fail instead of being toggled wrongly.
      await page.getByRole("switch", { name: "Mute Messages", checked: !isOn }).click();
      // A trial click only waits until the switch could be clicked, here in its new state, and
      // changes nothing.
      await page.getByRole("switch", { name: "Mute Messages", checked: isOn }).click({ trial: true });
    };
    // Who thinks better of it has chosen nothing for that group.
    await toggleMute("Choir", true);
    await toggleMute("Choir", false);
    await openSettings(ben.user, "Message notifications");
    await page.getByRole("switch", { name: "Group messages" }).click();
    const ofPeople = page.getByRole("region", { name: "Private messages" });
    await ofPeople.getByRole("switch", { name: "Notification preview" }).click();
    await closeSettings(ben.user);
    // The two are the setting for groups and the one for private messages. Muting and unmuting the
    // choir must leave no third entry.
    await expect.poll(() => ben.account.settings.notifications.size).toBe(2);
    // With groups turned off, this makes Picnic the one exception.
    await toggleMute("Picnic", false);

    await ben.user.turnTo(false);
    write(choir, "Nobody hears this");
    write(group, "Who brings bread?\n谁带面包？");
    write(chat, "This is private");
    const told = () => page.evaluate(() => (window as unknown as { told: Told[] }).told);
    // Three messages were written, but the choir follows the setting for groups and stays silent.
    await expect.poll(told).toHaveLength(2);
    // Sorted, because the order in which the two arrive doesn't matter. Without a preview the
    // private text is replaced, and the line break of the other becomes a space.
    expect((await told()).toSorted()).toEqual([
      ["Ana Lima", "New message"],
      ["Picnic", "Who brings bread? 谁带面包？"],
    ]);
    await ben.user.turnTo(true);
  });
});
