/*
 * Does each thing a user can switch through the program's own models, on a real library connected
 * to a simulated Telegram, and then does the opposite. What counts is the server's state: a
 * snapshot is taken before each deed, has to change after it and has to be equal again after the
 * way back. The deeds run one after another on the same account, so each starts from what the one
 * before left.
 */
import { expect, it } from "vitest";
import { groupPermissions } from "../../src/administration/management/groupPermissions.ts";
import { ChatFolderMembership } from "../../src/chatInfo/folders/ChatFolderMembership.ts";
import { chatAutoDelete } from "../../src/chatInfo/model/chatAutoDelete.ts";
import { ChatListActions } from "../../src/chats/model/ChatListActions.ts";
import type { Account } from "../../src/models/Account.ts";
import { ownProfile } from "../../src/profile/edit/ownProfile.ts";
import { autoDeleteSettings } from "../../src/settings/autoDelete/autoDeleteSettings.ts";
import { scopeSettings } from "../../src/settings/notifications/scopeSettings.ts";
import { switchSound } from "../../src/settings/notifications/switchSound.ts";
import { privacySettings } from "../../src/settings/privacy/privacySettings.ts";
import type { KeptSettings } from "../../src/tdlib/choices/KeptSettings.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import type { SmallTown } from "../telegram/smallTown.ts";
import type { TelegramAccount } from "../telegram/TelegramAccount.ts";
import { Administration } from "../telegram/world/Administration.ts";
import { addForum, type ServerForum } from "../telegram/world/addForum.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withTown } from "./withLibrary.ts";

interface Place extends SmallTown, ServerForum {}

const ana = 1001;
const day = 86_400;

/** How the user wants it, as Telegram has it. What isn't there is as good as off, but for a mute: that says more. */
function wishes({ allChats, folders, settings, people, me }: TelegramAccount): unknown {
  // A forum's topics stand right behind their chat in one list, so a deed on a topic shows in the
  // snapshot just as one on a chat does.
  const places = allChats.flatMap((chat) => [chat, ...chat.topics.values()]);
  const all = {
    places: places.map(({ id, isPinned, mutedUntil = "as the others", ...more }) => ({
      ...{ id, isPinned, mutedUntil },
      ...("folder" in more && { folder: more.folder, isMarkedUnread: more.isMarkedUnread, info: more.info }),
    })),
    folders,
    privacy: [...settings.privacy],
    notifications: [...settings.notifications],
    vanishAfter: settings.vanishAfter,
    user: people.get(me),
  };
  // Drops false, 0, empty texts and empty lists, whose text is empty too, but keeps an empty
  // object. So `isPinned: false` equals a missing `isPinned`. A mute that isn't set was given a
  // text above and stays, while one set to 0 vanishes, which keeps the two apart.
  const isSaid = (name: string, value: unknown) =>
    Boolean(value) && String(value) !== "" && name !== "access_hash";
  // The way through JSON also makes a copy, so a snapshot doesn't change along with the server's
  // objects. Within a list a dropped value becomes null and the others keep their places.
  return JSON.parse(JSON.stringify(all, (name, value) => (isSaid(name, value) ? value : undefined)));
}

/**
 * Loads first, so that the change is made to the settings as they are. The sending isn't waited
 * for here; the polling in the test sees when it has arrived.
 */
async function choose<T extends object>(settings: KeptSettings<T>, change: Partial<T>): Promise<void> {
  await settings.load();
  settings.choose(change);
}

async function setMember(account: Account, chatId: number, isMember: boolean): Promise<void> {
  const membership = ChatFolderMembership.of(account, chatId);
  // Membership can come from the folder's kinds as well as from its lists, so the folder's present
  // state has to be known before one chat is changed. Folder 2 is the one that the test arranges.
  await membership.load();
  await membership.setMember(2, isMember);
}

const groups = "notificationSettingsScopeGroupChats";

/** Each is done, and then the opposite. A new switch gets its line here. */
const deeds: Readonly<Record<string, (account: Account, place: Place, isOn: boolean) => unknown>> = {
  "muting a chat": ({ chats }, { bob }, isOn) => chats.switches.setMuted(bob.chatId, isOn),
  "pinning a chat": ({ chats }, { bob }, isOn) => chats.switches.setPinned(bob.chatId, isOn),
  "archiving a chat": ({ chats }, { bob }, isOn) => chats.switches.setArchived(bob.chatId, isOn),
  "marking a chat": (account, { bob }, isOn) => {
    const actions = new ChatListActions(account, { suppressReadReceipts: false });
    // The chat is there for sure only because the test loads the whole main list before the first
    // deed.
    return actions[isOn ? "markUnread" : "markRead"](account.chats.find(bob.chatId)!);
  },
  "muting a topic": ({ topics }, { forum, long }, isOn) => topics.of(forum.chatId).setMuted(long.id, isOn),
  "pinning a topic": ({ topics }, { forum, long }, isOn) => topics.of(forum.chatId).setPinned(long.id, isOn),
  "putting a chat into a folder": (account, { bob }, isOn) => setMember(account, bob.chatId, isOn),
  "taking out one that was put there": (account, { news }, isOn) => setMember(account, news.chatId, !isOn),
  "taking out one of its kind": (account, { club }, isOn) => setMember(account, club.chatId, !isOn),
  "muting all groups": ({ td }, _, isMuted) => choose(scopeSettings(td, groups), { isMuted }),
  "silencing all groups": async ({ td }, _, isOn) => {
    // Loaded by hand, since this deed goes through `switchSound` and not through `choose`.
    await scopeSettings(td, groups).load();
    switchSound(!isOn, scopeSettings(td, groups), "groups", td);
  },
  "hiding from all but a few": ({ td }, _, isOn) =>
    choose(privacySettings(td, "userPrivacySettingShowStatus"), {
      visibility: isOn ? "nobody" : "everyone",
    }),
  "having new chats vanish": ({ td }, _, isOn) => choose(autoDeleteSettings(td), { time: isOn ? day : 0 }),
  "having a chat vanish": ({ td }, { club }, isOn) =>
    choose(chatAutoDelete(td, club.chatId), { seconds: isOn ? day : 0 }),
  "forbidding polls": ({ td }, { club }, isOn) =>
    choose(groupPermissions(td, club.chatId), { can_send_polls: !isOn }),
  "taking a username": (account, _, isOn) =>
    choose(ownProfile(account).username, { text: isOn ? "miamoreno" : "" }),
};

describeLibrary("what the user does and takes back", () => {
  it("leaves everything as it was", () =>
    withTown(async (library, town) => {
      const { account: telegram, others, news } = town;
      const place: Place = { ...town, ...addForum(telegram, 604, [telegram.me, ana]) };
      // Changing permissions or pinning topics takes an administrator's rights, so Ana gives them
      // to the user in both groups before the library connects to the account's models.
      for (const chat of [place.forum, place.club])
        telegram.tell(...new Administration(telegram, chat, ana).promote(telegram.me));
      // `wishes` shows an empty object but no missing one. Without this, a group whose
      // restrictions were set and lifted could differ from one that never had any.
      place.club.info.restrictions = {};
      const { settings } = telegram;
      // An entry that first came with a deed could still be listed after the way back, so it
      // exists from the start.
      settings.notifications.set("inputNotifyChats", { show_previews: true });
      // Ana's exception stands beside the rule for everybody. Hiding from all and showing again
      // has to keep it, and its place in the list, for the snapshots to be equal.
      settings.privacy.set("inputPrivacyKeyStatusTimestamp", [
        { _: "privacyValueAllowUsers", users: [ana] },
        { _: "privacyValueAllowAll" },
      ]);
      // The folder takes in groups by their kind and the news channel by name. That gives three
      // different deeds: putting in Bob, who is neither, taking out the channel that is listed,
      // and taking out a group that only its kind brought in.
      others.arrangeFolderElsewhere(2, {
        _: "dialogFilter",
        id: 2,
        groups: true,
        title: { _: "textWithEntities", text: "Town", entities: [] },
        pinned_peers: [],
        include_peers: [{ _: "inputPeerChannel", channel_id: news.id, access_hash: 1 }],
        exclude_peers: [],
      });
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      // The folders may come later than the chats, and the deeds on folder 2 would then be too
      // early.
      await expect.poll(() => account.chats.filters.length).toBe(2);
      for (const [name, act] of Object.entries(deeds)) {
        const before = wishes(telegram);
        await act(account, place, true);
        // Waiting for the change matters for the next comparison, too: if the opposite were done
        // at once, the state could equal `before` simply because nothing had arrived yet.
        await expect.poll(() => wishes(telegram), { message: name }).not.toEqual(before);
        await act(account, place, false);
        await expect.poll(() => wishes(telegram), { message: `${name}, and back` }).toEqual(before);
      }
    }));
});
