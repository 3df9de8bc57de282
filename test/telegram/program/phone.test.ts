import { expect, it } from "vitest";
import { openSettings } from "../../outcomes/openSettings.ts";
import type { Query } from "../scheme/Tl.ts";
import { now } from "../world/time.ts";
import { accessHash } from "../world/tlPeople.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what the user does on their phone", ({ account, ana, bob, mia, others }) => {
  const cleo = account.addPerson({ id: 1003, firstName: "Cleo" });
  account.addMessage(cleo, cleo.id, "Buy my soup");
  const peerOf = ({ id }: typeof bob) =>
    ({ _: "inputPeerUser", user_id: id, access_hash: accessHash(id) }) as const;
  const onPhone = (query: Query) => account.doElsewhere(query);
  const topPage = () => mia.page.locator("main:not([data-covered]), [role=dialog]:visible").last();
  const press = (name: string | RegExp) => topPage().getByRole("button", { name }).first().click();
  const beginAnew = async () => {
    await mia.page.reload();
    await mia.comeIn();
  };
  const openInfo = async () => {
    await mia.open("Bob Bauer");
    await press("Chat Info");
    await mia.page.getByRole("switch", { name: "Mute Messages" }).waitFor();
  };

  /** What the page on top says, and what is switched on there, once that stays. */
  const look = async (): Promise<string[]> => {
    for (let before = ""; ; ) {
      const words = await topPage().innerText();
      const states = await topPage()
        .locator("[aria-checked], [aria-pressed]")
        .evaluateAll((all) => all.map((one) => one.ariaChecked ?? one.ariaPressed));
      const seen = `${words}\n${states.join(" ")}`;
      if (words !== "" && seen === before) return seen.split(/\s*\n\s*/);
      before = seen;
      await mia.page.waitForTimeout(500);
    }
  };

  const folder = (title: string, ...chats: (typeof bob)[]) => ({
    _: "messages.updateDialogFilter" as const,
    id: 2,
    filter: {
      _: "dialogFilter" as const,
      id: 2,
      title: { _: "textWithEntities" as const, text: title, entities: [] },
      pinned_peers: [],
      include_peers: chats.map(peerOf),
      exclude_peers: [],
    },
  });
  const later = ["Later today", "Much later"].map((text) =>
    account.addMessage(bob, account.me, text, { schedule: "waits for its date", date: now() + 80_000 }),
  );
  const nobody = [{ _: "inputPrivacyValueDisallowAll" }] as const;

  const pages: Record<string, readonly [() => Promise<unknown>, ...Query[]]> = {
    "the own profile": [
      async () => {
        await mia.page.getByRole("banner").getByRole("button").first().click();
        await press("Edit profile");
        await mia.page.getByText("Bio", { exact: true }).waitFor();
      },
      { _: "account.updateProfile", first_name: "Maria", about: "Likes soup" },
    ],
    "who sees what": [
      () => openSettings(mia, "Privacy and security"),
      { _: "account.setPrivacy", key: { _: "inputPrivacyKeyStatusTimestamp" }, rules: nobody },
    ],
    "whom they blocked": [
      async () => {
        await openSettings(mia, "Privacy and security");
        await press("Blocked users");
      },
      { _: "contacts.block", id: peerOf(cleo) },
    ],
    "what they are told of": [
      () => openSettings(mia, "Message notifications"),
      {
        _: "account.updateNotifySettings",
        peer: { _: "inputNotifyUsers" },
        settings: { _: "inputPeerNotifySettings", mute_until: 0x7fffffff, show_previews: false },
      },
    ],
    "a chat": [
      openInfo,
      { _: "messages.toggleDialogPin", peer: { _: "inputDialogPeer", peer: peerOf(bob) }, pinned: true },
      {
        _: "account.updateNotifySettings",
        peer: { _: "inputNotifyPeer", peer: peerOf(bob) },
        settings: { _: "inputPeerNotifySettings", mute_until: 0x7fffffff },
      },
    ],
    "a chat’s folders": [
      async () => {
        if (account.folders.length === 0) await onPhone(folder("Friends", ana));
        await openInfo();
        await press("Chat folders");
      },
      folder("Best friends", ana, bob),
    ],
    "what waits for its date": [
      async () => {
        await openInfo();
        await press("Scheduled messages");
      },
      { _: "messages.sendScheduledMessages", peer: peerOf(bob), id: [later[0]!.id] },
    ],
  };

  it.each(Object.entries(pages))(
    "shows at once on the page that tells of %s",
    async (_, [open, ...deeds]) => {
      await beginAnew();
      await open();
      const before = await look();
      for (const deed of deeds) await onPhone(deed);
      // Some of it TDLib asks for first, and not at once.
      await mia.page.waitForTimeout(6000);
      const after = await look();
      expect(after).not.toEqual(before);
      await beginAnew();
      await open();
      expect(await look()).toEqual(after);
    },
  );

  it("shows where they signed out there once they are back at this window", async () => {
    const facts = { platform: "", system_version: "", api_id: 2, app_name: "App", app_version: "1" };
    const place = { date_created: now(), date_active: now(), ip: "192.0.2.9", country: "Spain", region: "" };
    account.settings.devices = [
      { _: "authorization", hash: 7n, device_model: "Old tablet", ...facts, ...place },
    ];
    await beginAnew();
    await openSettings(mia, "Privacy and security");
    await press("Logged-in devices");
    const tablet = mia.page.getByText("Old tablet");
    await tablet.waitFor();
    await mia.turnTo(false);
    await onPhone({ _: "account.resetAuthorization", hash: 7n });
    // The program takes a shorter moment without the keyboard for none.
    await mia.page.waitForTimeout(700);
    await mia.turnTo(true);
    await tablet.waitFor({ state: "detached" });
  });

  it("leaves a mark on the chat that is open here, until its reader comes back to it", async () => {
    const isMarked = async () => (await mia.row("Bob Bauer").getAttribute("aria-label"))?.includes("Marked");
    await beginAnew();
    await mia.open("Bob Bauer");
    await mia.bubble("Line 300").waitFor();
    // Whoever has just come takes a mark off, too, as soon as their eyes have rested on the messages.
    const { id } = others.say(bob, bob.id, "Are you there?");
    await expect.poll(() => bob.readInbox).toBe(id);
    // Measured by the page's own clock, which may stand still for a moment.
    await mia.page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 500)));
    await onPhone({
      _: "messages.markDialogUnread",
      peer: { _: "inputDialogPeer", peer: peerOf(bob) },
      unread: true,
    });
    await expect.poll(isMarked).toBe(true);
    // Whoever looks back there reads nothing new.
    await mia.bubble("Line 300").hover();
    await mia.page.mouse.wheel(0, -2000);
    await mia.page.waitForTimeout(1500);
    expect([await isMarked(), bob.isMarkedUnread]).toEqual([true, true]);
    await mia.row("Bob Bauer").click();
    await expect.poll(() => bob.isMarkedUnread).toBe(false);
    await expect.poll(isMarked).toBe(false);
  });

  it("is said when it took away a message whose menu is open here; its words can still be copied", async () => {
    await mia.open("Ana Lima");
    const menu = (text: string) => mia.bubble(text).getByText(text).first().click({ button: "right" });
    const choose = async (name: string) => {
      const { id } = ana.newest!;
      await menu(ana.newest!.text);
      await mia.page.getByRole("menuitem", { name }).waitFor();
      await onPhone({ _: "messages.deleteMessages", id: [id], revoke: true });
      await mia.page.waitForTimeout(500);
      await mia.page.getByRole("menuitem", { name, exact: true }).click();
    };
    await choose("Copy");
    expect(await mia.page.getByText("The message was deleted").count()).toBe(0);
    await choose("Delete");
    await mia.page.getByText("The message was deleted").waitFor();
    expect(await mia.page.getByRole("alertdialog").count()).toBe(0);
  });
});
