/*
 * Checks how a group is administered (permissions, joining rules, members, invitations and the
 * event log) against a simulated account instead of a real server. Before each test a new account
 * starts, and the tests hand its client, people and chats to the models under test. A change
 * usually travels from the model to the simulator and comes back later, so results are polled for
 * rather than read at once. Some tests also refuse a request by name, or change the simulated
 * world behind the model's back, to see how the model follows.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import type { World } from "../../simulator/state/World.ts";
import { EventLog } from "../../src/administration/eventLog/EventLog.ts";
import { eventSentence } from "../../src/administration/eventLog/eventSentence.ts";
import { groupPermissions } from "../../src/administration/management/groupPermissions.ts";
import { joiningRules } from "../../src/administration/management/joiningRules.ts";
import { ChatMembers } from "../../src/administration/members/ChatMembers.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { currentLocalization } from "../../src/l10n/currentLocalization.ts";
import { addMembers } from "../../src/people/addMembers.ts";
import { notAddedText } from "../../src/people/notAddedText.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

/**
 * Handed to every start, which fills it with the simulated world of the account. A test that has
 * to change something on the server's side takes the world from here.
 */
const worlds = new Map<number, World>();
let run: SimulatedAccount;
// The map is emptied before the start, so that its first value is the world of the current test
// and not one left over from an earlier test.
beforeEach(async () => {
  worlds.clear();
  run = await SimulatedAccount.start({ worlds });
});
afterEach(() => run.close());

/** A public group that the user hasn't joined. */
async function openPublic(username: string): Promise<number> {
  const chat = await run.client.query({ "@type": "searchPublicChat", username });
  return chat.id;
}

/**
 * Takes the first hit of a contact search, so the name must be that of a contact. Without a hit
 * the result is undefined at run time, whatever the type says.
 */
async function userId(name: string): Promise<number> {
  const { user_ids } = await run.client.query({ "@type": "searchContacts", query: name, limit: 1 });
  return user_ids[0]!;
}

const getChat = (chat_id: number) => run.client.query({ "@type": "getChat", chat_id });

test("changing one permission leaves all others as they are, also those that aren't shown", async () => {
  const chat = await getChat(run.chatId("Canal Street 14"));
  // Neither of these two is touched below. They must be true beforehand, or the comparison
  // couldn't show that they survive the change.
  expect(chat.permissions).toMatchObject({ can_react_to_messages: true, can_add_link_previews: true });
  // Only the changed key is passed. The model has to merge it into the full set, since the
  // comparison below expects every other key of the earlier permissions unchanged.
  groupPermissions(run.account.td, chat.id).choose({ can_send_polls: false });
  await expect
    .poll(async () => (await getChat(chat.id)).permissions)
    .toEqual({
      ...chat.permissions,
      can_send_polls: false,
    });
});

test("a switch without the right for it returns and says why", async () => {
  const chat = await getChat(run.chatId("Slow Hikers"));
  const { td, people } = run.account;
  const permissions = groupPermissions(td, chat.id);
  const joining = joiningRules(td, people.group(chat.id)!.id);
  // Both must be loaded before anything is chosen, because what is shown after a refusal is
  // compared with these loaded values.
  await Promise.all([permissions.load(), joining.load()]);
  permissions.choose({ can_send_polls: false });
  joining.choose({ join_by_request: true });
  // Each refused choice gives one toast, so the second toast tells that both answers have arrived.
  // Only then does it make sense to look at what the switches show.
  await expect.poll(() => appOverlay.toasts.length).toBe(2);
  expect(permissions.shown).toEqual(chat.permissions);
  expect(joining.shown).toEqual({ join_to_send_messages: true, join_by_request: false });
  expect(appOverlay.toasts.map(({ text }) => text)).toContain(
    "Failed to set permissions: You don’t have the right to do this",
  );
});

test("the approval of new members can be switched off, though not on", async () => {
  const { td, people } = run.account;
  const { id } = people.group(run.chatId("Canal Street 14"))!;
  const rules = joiningRules(td, id);
  await rules.load();
  rules.choose({ join_by_request: true });
  await expect.poll(() => rules.shown?.join_by_request).toBe(false);
  const [world] = worlds.values();
  // This goes past the model and changes the group on the server's side. The model has to learn of
  // it through an update, as nothing here loads the rules again.
  world!.chats.changeSupergroup(id, { join_by_request: true });
  await expect.poll(() => rules.shown?.join_by_request).toBe(true);
  rules.choose({ join_by_request: false });
  // What is shown may already be the chosen value while the request is on its way. Once the
  // waiting is over, a value that is still false has really been accepted.
  await expect.poll(() => rules.isWaiting).toBe(false);
  expect(rules.shown?.join_by_request).toBe(false);
});

test("members stand by role and name, and only whom Telegram removed goes", async () => {
  const chatId = run.chatId("Canal Street 14");
  const members = new ChatMembers(run.account, chatId);
  await expect.poll(() => members.all.state).toBe("complete");
  const names = members.all.items.map(({ userId }) => run.account.people.nameOf(userId));
  expect(names).toHaveLength(34);
  expect(names[0]).toBe("Mara Lindqvist");
  // The first place is due to the role and not to the name, so only the 33 names after it must be
  // in alphabetical order.
  const others = names.slice(1);
  // The copy matters: sort works in place, and without it the list would be compared with itself
  // and would match in any order.
  expect(others).toEqual([...others].sort(new Intl.Collator("en").compare));

  await members.remove(members.all.items[3]!.userId);
  expect(members.all.count).toBe(33);
  expect(members.all.items).toHaveLength(33);
  // The first member can't be removed. The call must reject, and the count must stay at 33 instead
  // of being lowered before the answer is known.
  await expect(members.remove(members.all.items[0]!.userId)).rejects.toThrow();
  expect(members.all.count).toBe(33);
});

test("who can't remove anybody isn't offered to; who owns the group can remove all others", async () => {
  // Gives two numbers: how many of the loaded members can't be removed, and how many are loaded.
  // Waiting for more than three is enough, since both numbers come from the same items, even if
  // further pages are still to come.
  const kept = async (title: string) => {
    const members = new ChatMembers(run.account, run.chatId(title));
    await expect.poll(() => members.all.items.length).toBeGreaterThan(3);
    const { items } = members.all;
    return [items.filter((one) => !members.canRemove(one)).length, items.length];
  };
  expect((await kept("Canal Street 14"))[0]).toBe(1);
  const [safe, all] = await kept("Slow Hikers");
  expect(safe).toBe(all);
});

test("a page that failed is asked for again, and nobody comes twice", async () => {
  // Must come before the list is made, because the list begins to load without being asked to, and
  // that first request is the one that has to fail.
  run.refuse("getSupergroupMembers");
  const { all } = new ChatMembers(run.account, run.chatId("Community Garden"));
  await expect.poll(() => all.state).toBe("failed");
  run.allow("getSupergroupMembers");
  await all.retry();
  await all.loadMore();
  await all.loadMore();
  expect(all.state).toBe("complete");
  // A member taken over twice, say from the page that was asked for again, would make this more
  // than 412.
  expect(all.items).toHaveLength(412);
});

test("names who couldn't be added, with Telegram's reason", async () => {
  const { account } = run;
  const [ulla, yara, clara] = await Promise.all(["Ulla", "Yara", "Clara"].map(userId));
  for (const title of ["Slow Hikers", "Lindqvists"]) {
    // Clara is passed between the two others but is missing from the expected text: she could be
    // added, so only Ulla and Yara are reported.
    const notAdded = await addMembers(account, run.chatId(title), [ulla!, clara!, yara!]);
    expect(notAddedText(notAdded, account.people)).toBe(
      `Couldn’t be added: ${account.people.nameOf(ulla!)}\nTheir privacy settings don’t allow it\n\n` +
        "Can only be added with Telegram Premium: Yara Haddad",
    );
  }
  // Here the right to add anybody is missing. That concerns the whole call and not one person, so
  // it rejects instead of returning a list of people.
  await expect(addMembers(account, await openPublic("harbourchoir"), [clara!])).rejects.toThrow(
    /Not enough rights/,
  );
});

test("who has added too many is told, and Telegram isn't asked for the others one by one", async () => {
  run.refuse("addChatMember", "PEER_FLOOD");
  const people = await Promise.all(["Ulla", "Yara", "Clara"].map(userId));
  await expect(addMembers(run.account, run.chatId("Lindqvists"), people)).rejects.toThrow("PEER_FLOOD");
  // Three people were passed, but the first refusal ends the call: one request was sent, not
  // three.
  expect(run.sent("addChatMember")).toHaveLength(1);
});

test("more people than Telegram takes at once are added in several requests", async () => {
  const chatId = run.chatId("Canal Street 14");
  const { user_ids } = await run.client.query({ "@type": "getContacts" });
  expect(user_ids.length).toBeGreaterThan(20);
  // The result holds those who couldn't be added, so two of all the contacts are left over and the
  // rest went in.
  expect(await addMembers(run.account, chatId, user_ids)).toHaveLength(2);
});

test("tells every event of the log in a sentence, in every language", async () => {
  const { people } = run.account;
  const log = new EventLog(run.account, run.chatId("Canal Street 14"));
  while (log.state !== "complete") await log.loadMore();
  // Keyed by the type of the action, so of several events of one type the last one stays. One
  // sample of each is enough for the sentences below.
  const kinds = new Map(log.items.map((event) => [event.action["@type"], event]));
  expect(kinds.size).toBeGreaterThan(50);
  expect(log.items.length).toBe(3 * kinds.size);
  const say = (event: td.chatEvent) =>
    eventSentence(event, people)
      .map(({ text }) => text)
      .join("");
  // English comes last because the localization is shared, and the checks after the loop expect
  // English sentences.
  for (const language of ["de", "fr", "es", "ja", "ko", "zh-Hans", "zh-Hant", "en"]) {
    // "zh-Hant" gives the tag "zh" and the script "Hant"; "de" has no second part, so its script
    // is undefined.
    const [tag, script] = language.split("-");
    await currentLocalization.load({ language: tag!, script });
    // Each alternative is a trace of something unresolved: a text key, a placeholder that wasn't
    // filled, a missing value, or a number in place of a user's name.
    for (const event of kinds.values()) expect(say(event)).not.toMatch(/eventLog|\{|undefined|User \d/);
  }
  expect(say(kinds.get("chatEventMemberRestricted")!)).toMatch(/^\S+ .* removed and banned Ben Okafor$/);
  // An action type that the program can't know. It must still give a readable sentence instead of
  // throwing.
  const next = { "@type": "chatEventOfNextYear" } as unknown as td.ChatEventAction;
  expect(say({ ...log.items[0]!, action: next })).toContain("this version of Zelk doesn’t recognize");
});
