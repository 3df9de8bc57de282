import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { userPrivacySettingRules } from "../../protocol/generated/td.ts";
import type { World } from "../../simulator/state/World.ts";
import { usernames } from "../../simulator/world/people.ts";
import { groupTitle } from "../../src/administration/management/groupNames.ts";
import { groupPermissions } from "../../src/administration/management/groupPermissions.ts";
import { ChatFolderMembership } from "../../src/chatInfo/folders/ChatFolderMembership.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { ownProfile } from "../../src/profile/edit/ownProfile.ts";
import { scopeSettings } from "../../src/settings/notifications/scopeSettings.ts";
import { privacySettings } from "../../src/settings/privacy/privacySettings.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

const lastSeen = "userPrivacySettingShowStatus";
const scope = "notificationSettingsScopeGroupChats";

/** What Telegram has, also between two runs of the program. */
const worlds = new Map<number, World>();
let run: SimulatedAccount;
let toasts: string[];

beforeEach(async () => {
  toasts = [];
  vi.spyOn(appOverlay, "addToast").mockImplementation((text) => void toasts.push(text));
  run = await SimulatedAccount.start({ worlds });
});
afterEach(() => {
  run.close();
  worlds.clear();
});

const world = () => [...worlds.values()][0]!;
const setLine = (type: "networkTypeNone" | "networkTypeOther") =>
  run.client.query({ "@type": "setNetworkType", type: { "@type": type } });
/** Somebody does it on another device while the line is down. */
const elsewhere = (act: (telegram: World) => void) => world().account.hear(() => act(world()));
const waiting = () => run.kept.filter((entry) => /^(choice|beforeChoice)\./.test(entry));
const settled = () => vi.waitFor(() => expect(waiting()).toEqual([]), 5000);

async function startAgain(): Promise<void> {
  const before = run;
  before.close();
  run = await SimulatedAccount.start({ worlds }, before);
}

test("what others changed beside the user's choice stays as they left it", async () => {
  const { account } = run;
  const { td, chats } = account;
  const [canal, garden] = [run.chatId("Canal Street 14"), run.chatId("Community Garden")];
  const settings = [groupPermissions(td, canal), scopeSettings(td, scope), privacySettings(td, lastSeen)];
  await Promise.all(settings.map((each) => each.load()));
  await setLine("networkTypeNone");
  groupPermissions(td, canal).choose({ can_send_polls: false });
  scopeSettings(td, scope).choose({ show_preview: false });
  privacySettings(td, lastSeen).choose({ visibility: "contacts" });
  void chats.switches.setMuted(garden, true);
  void ChatFolderMembership.of(account, canal).setMember(2, true);
  expect(groupPermissions(td, canal).shown).toMatchObject({ can_send_polls: false, can_send_photos: true });

  const rulesWith = (name: "All" | "Contacts"): userPrivacySettingRules => ({
    "@type": "userPrivacySettingRules",
    rules: [
      { "@type": "userPrivacySettingRuleRestrictUsers", user_ids: [1] },
      { "@type": `userPrivacySettingRuleAllow${name}` },
    ],
  });
  elsewhere(({ chats: known, privacy }) => {
    const [group, chat, folder] = [known.get(canal), known.get(garden), known.folders.get(2)!];
    known.change(group, { permissions: { ...group.record.permissions, can_send_photos: false } });
    known.change(chat, {
      notification_settings: { ...chat.record.notification_settings, show_preview: false },
    });
    known.changeScope(scope, { ...known.scopes.get(scope)!, sound_id: "0" });
    known.setFolder(2, { ...folder, included_chat_ids: [...folder.included_chat_ids, garden] });
    privacy.set(lastSeen, rulesWith("All"));
  });
  await setLine("networkTypeOther");
  await settled();

  const { chats: known, privacy } = world();
  expect(known.get(canal).record.permissions).toMatchObject({
    can_send_polls: false,
    can_send_photos: false,
    can_send_videos: true,
  });
  expect(known.get(garden).record.notification_settings).toMatchObject({
    mute_for: expect.toSatisfy((time) => time > 0),
    show_preview: false,
  });
  expect(known.scopes.get(scope)).toMatchObject({ show_preview: false, sound_id: "0" });
  expect(known.folders.get(2)!.included_chat_ids).toEqual(expect.arrayContaining([canal, garden]));
  expect(privacy.get(lastSeen)).toEqual(rulesWith("Contacts"));
  expect(toasts).toEqual([]);
});

test("of two who change the same, the other stands; the user is told, and finds their text again", async () => {
  const { account } = run;
  const canal = run.chatId("Canal Street 14");
  const title = groupTitle(account.td, canal);
  const { username, bio } = ownProfile(account);
  await Promise.all([title, username, bio].map((each) => each.load()));
  await setLine("networkTypeNone");
  title.choose({ text: "Canal Street 14 to 16" });
  username.choose({ text: "mara_maps" });
  bio.choose({ text: "Draws maps" });
  elsewhere(({ chats, users }) => {
    chats.change(chats.get(canal), { title: "The Canal" });
    users.change(users.me, { usernames: usernames("mara_lindqvist") });
  });
  await startAgain();
  await settled();
  const { chats, users, me } = world();
  expect(chats.get(canal).record.title).toBe("The Canal");
  expect(me.usernames?.editable_username).toBe("mara_lindqvist");
  expect(users.profile(me.id).bio).toBe("Draws maps");
  expect(toasts).toHaveLength(2);
  expect(new Set(toasts)).toEqual(new Set([expect.stringContaining("changed elsewhere")]));
  expect(groupTitle(run.account.td, canal).refused).toBe("Canal Street 14 to 16");
});

test("what was on its way when the program was killed doesn't go over what came after it", async () => {
  const canal = run.chatId("Canal Street 14");
  const { photo } = ownProfile(run.account);
  const title = groupTitle(run.account.td, canal);
  await Promise.all([title.load(), photo.load()]);
  for (const request of ["setChatTitle", "setProfilePhoto"]) run.answers[request] = { takes: 1_000_000 };
  title.choose({ text: "Canal Street 14 to 16" });
  photo.choose({ photo: { kind: "still", path: "/tmp/new.png" } });
  await vi.waitFor(() =>
    expect([...run.sent("setChatTitle"), ...run.sent("setProfilePhoto")]).toHaveLength(2),
  );
  const { chats, users } = world();
  chats.change(chats.get(canal), { title: "The Canal" });
  // Telegram took the photo before it could say so.
  users.change(users.me, { profile_photo: { ...world().me.profile_photo!, id: "77" } });
  await startAgain();
  await settled();
  expect([chats.get(canal).record.title, world().me.profile_photo?.id]).toEqual(["The Canal", "77"]);
  expect(toasts).toEqual([expect.stringContaining("changed elsewhere")]);
});

test("edits of the profile wait for the line, and go out as they were last", async () => {
  const { name, username, birthday, photo } = ownProfile(run.account);
  await Promise.all([name, username, birthday, photo].map((each) => each.load()));
  const before = world().me.profile_photo?.id;
  const path = "/tmp/new.png";
  await run.files.write(path, new Uint8Array(9));
  await setLine("networkTypeNone");
  for (const text of ["Mara", "Mara Berg", " Mara \n Lind Berg "]) name.choose({ text });
  username.choose({ text: "mara_maps" });
  username.choose({ text: username.shown!.text });
  username.choose({ text: "maralindqvist" });
  birthday.choose({ date: { "@type": "birthdate", day: 3, month: 4, year: 0 } });
  photo.choose({ photo: { kind: "still", path } });
  expect(name.shown).toEqual({ text: "Mara Lind Berg" });
  await setLine("networkTypeOther");
  await settled();
  expect(run.sent("setName")).toMatchObject([{ first_name: "Mara", last_name: "Lind Berg" }]);
  expect(run.sent("setUsername")).toEqual([]);
  expect(world().users.profile(world().me.id).birthdate).toMatchObject({ day: 3, month: 4 });
  expect(world().me.profile_photo?.id).not.toBe(before);
  expect(toasts).toEqual(["Avatar updated"]);
});

test("a refusal is told once its account is shown, and the text is there to be changed", async () => {
  const { td } = run.account;
  const { username } = ownProfile(run.account);
  await username.load();
  await setLine("networkTypeNone");
  username.choose({ text: "no" });
  run.client.setActive(run.client.addSlot());
  appOverlay.audience.show({ clientId: run.client.activeClientId });
  await td.query({ "@type": "setNetworkType", type: { "@type": "networkTypeOther" } });
  await vi.waitFor(() => expect(username.refused).toBe("no"));
  expect(username.shown).toEqual({ text: "maralindqvist" });
  expect(toasts).toEqual([]);
  appOverlay.audience.show(td);
  expect(toasts).toEqual([expect.stringContaining("Username unavailable")]);
  username.choose({ text: "mara_maps" });
  await vi.waitFor(() => expect(world().me.usernames?.editable_username).toBe("mara_maps"));
  appOverlay.audience.show({});
});
