import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { groupPermissions } from "../../src/administration/management/groupPermissions.ts";
import { joiningRules } from "../../src/administration/management/joiningRules.ts";
import { PostLikes } from "../../src/chat/post/PostLikes.ts";
import { ChatFolderMembership } from "../../src/chatInfo/folders/ChatFolderMembership.ts";
import { chatAutoDelete } from "../../src/chatInfo/model/chatAutoDelete.ts";
import { newMembers } from "../../src/components/overlay/newMembers.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { autoDeleteSettings } from "../../src/settings/autoDelete/autoDeleteSettings.ts";
import { scopeSettings } from "../../src/settings/notifications/scopeSettings.ts";
import { privacySettings } from "../../src/settings/privacy/privacySettings.ts";
import { inactivitySettings } from "../../src/settings/sessions/inactivitySettings.ts";
import { ownStatus } from "../../src/stickers/status/ownStatus.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

const scope = "notificationSettingsScopeGroupChats";
const lastSeen = "userPrivacySettingShowStatus";
const day = 86_400;
const forever = 2_147_483_647;

let run: SimulatedAccount;
beforeEach(async () => {
  run = await SimulatedAccount.start();
});
afterEach(() => run.close());

const waiting = () => run.kept.filter((entry) => entry.startsWith("choice."));

/** The program is killed, and started again. */
async function startAgain(answers = {}): Promise<void> {
  const before = run;
  before.close();
  run = await SimulatedAccount.start({ answers }, before);
}

test("of quick choices that a killed program couldn't send, the next run sends the last", async () => {
  run.answers["*"] = { takes: 1_000_000 };
  const { account } = run;
  const { td, chats, people, topics } = account;
  const garden = run.chatId("Community Garden");
  const canal = run.chatId("Canal Street 14");
  const post = (await run.client.query({ "@type": "getChat", chat_id: canal })).last_message!;
  for (const isOn of [true, false, true]) {
    void chats.switches.setPinned(garden, isOn);
    void chats.switches.setMuted(garden, isOn);
    void chats.switches.setArchived(canal, isOn);
    void topics.of(garden).setMuted(2, isOn);
    void topics.of(garden).setPinned(2, isOn);
    void ChatFolderMembership.of(account, canal).setMember(2, isOn);
    void PostLikes.of(account, canal).choiceOf(post.id).choose({ isLiked: isOn });
    chatAutoDelete(td, canal).choose({ seconds: isOn ? day : 0 });
    groupPermissions(td, canal).choose({ can_send_polls: !isOn });
    joiningRules(td, people.group(garden)!.id).choose({ join_to_send_messages: !isOn });
    scopeSettings(td, scope).choose({ show_preview: !isOn });
    privacySettings(td, lastSeen).choose({ visibility: isOn ? "nobody" : "everyone" });
    autoDeleteSettings(td).choose({ time: isOn ? 7 * day : 0 });
    inactivitySettings(td).choose({ days: isOn ? 30 : 7 });
  }
  groupPermissions(td, canal).choose({ can_send_photos: false });
  expect(waiting()).toHaveLength(14);

  await startAgain();
  await vi.waitFor(() => expect(waiting()).toEqual([]), 10_000);
  const expected: Record<string, object> = {
    toggleChatIsPinned: { chat_id: garden, is_pinned: true },
    setChatNotificationSettings: { chat_id: garden, notification_settings: { mute_for: forever } },
    addChatToList: { chat_id: canal, chat_list: { "@type": "chatListArchive" } },
    setForumTopicNotificationSettings: { notification_settings: { mute_for: forever } },
    toggleForumTopicIsPinned: { chat_id: garden, forum_topic_id: 2, is_pinned: true },
    editChatFolder: { folder: { included_chat_ids: expect.arrayContaining([canal]) } },
    addMessageReaction: { chat_id: canal, message_id: post.id },
    setChatMessageAutoDeleteTime: { message_auto_delete_time: day },
    setChatPermissions: {
      permissions: { can_send_polls: false, can_send_photos: false, can_send_videos: true },
    },
    toggleSupergroupJoinToSendMessages: { join_to_send_messages: false },
    setScopeNotificationSettings: { notification_settings: { show_preview: false } },
    setUserPrivacySettingRules: { rules: { rules: [{ "@type": "userPrivacySettingRuleRestrictAll" }] } },
    setDefaultMessageAutoDeleteTime: { message_auto_delete_time: { time: 7 * day } },
    setInactiveSessionTtl: { inactive_session_ttl_days: 30 },
  };
  for (const [type, request] of Object.entries(expected)) expect(run.sent(type)).toMatchObject([request]);
});

test("a folder, somebody for a group and a status come to Telegram by the next run, and once", async () => {
  run.answers["*"] = { takes: 1_000_000 };
  const canal = run.chatId("Canal Street 14");
  const [clara = 0] = (await run.client.query({ "@type": "searchContacts", query: "Clara", limit: 1 }))
    .user_ids;
  void ChatFolderMembership.of(run.account, canal).create("Home");
  void newMembers(run.account, canal).choose({ [clara]: true });
  ownStatus(run.account).choose({ id: "5" });
  expect(waiting()).toHaveLength(3);

  await startAgain();
  await vi.waitFor(() => expect(waiting()).toEqual([]), 10_000);
  // It may have been made just before the program ended.
  await ChatFolderMembership.of(run.account, canal).create("Home");
  expect(run.sent("createChatFolder")).toMatchObject([{ folder: { included_chat_ids: [canal] } }]);
  expect(run.sent("addChatMembers")).toMatchObject([{ chat_id: canal, user_ids: [clara] }]);
  expect(run.sent("setEmojiStatus")).toMatchObject([{ emoji_status: { type: { custom_emoji_id: "5" } } }]);
});

test("what only a newer version knows waits for that, and keeps nothing else from being sent", async () => {
  run.answers["*"] = { takes: 1_000_000 };
  const { td, chats } = run.account;
  const canal = run.chatId("Canal Street 14");
  const foreign = {
    "choice.bedtime/7": '{"hour":22}',
    // Without what it doesn't know, it would turn the sound on again.
    [`choice.muted/${canal}`]: '{"until":"noon"}',
  };
  for (const [key, text] of Object.entries(foreign)) await td.preferences.set(key, text);
  void chats.switches.setPinned(canal, true);
  const waits = Object.entries(foreign).map(([key, text]) => `${key}: ${text}`);
  await startAgain();
  await vi.waitFor(() => expect(waiting()).toEqual(waits), 10_000);
  expect(run.sent("toggleChatIsPinned")).toHaveLength(1);
  expect(run.sent("setChatNotificationSettings")).toEqual([]);
});

test("what Telegram refuses in the next run is told, and not tried again", async () => {
  run.answers["*"] = { takes: 1_000_000 };
  autoDeleteSettings(run.account.td).choose({ time: day });
  void run.account.chats.switches.setArchived(run.chatId("Slow Hikers"), true);
  const addToast = vi.spyOn(appOverlay, "addToast").mockImplementation(() => {});
  const refused = { refused: 1, error: "It says no" };
  await startAgain({ setDefaultMessageAutoDeleteTime: refused, addChatToList: refused });
  await vi.waitFor(() => expect(addToast).toHaveBeenCalledTimes(2));
  expect(addToast).toHaveBeenCalledWith(expect.stringContaining("It says no"));
  expect(waiting()).toEqual([]);
  expect(run.account.chats.find(run.chatId("Slow Hikers"))!.archiveOrder).toBe(0n);
});

test("a choice that is under way when the account is logged out leaves no trace", async () => {
  const addToast = vi.spyOn(appOverlay, "addToast").mockImplementation(() => {});
  addToast.mockClear();
  run.answers.setDefaultMessageAutoDeleteTime = { takes: 20, refused: 1, error: "401 Unauthorized" };
  const { td } = run.account;
  autoDeleteSettings(td).choose({ time: day });
  td.preferences.end();
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect(waiting()).toEqual([]);
  expect(addToast).not.toHaveBeenCalled();
});
