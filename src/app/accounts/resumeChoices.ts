/*
 * Takes up again the choices that were still pending when an earlier run ended. On sign-in, the
 * names of the pending choices are read from the account; the first part of a name picks an entry
 * in the table of ways, and the rest are its arguments, still as strings. That entry loads the
 * module in charge, turns the ids into numbers, finds the choice and calls resume on it. Some
 * entries show a failure to the user themselves; what they don't catch ends up in reportError.
 */
import type { NotificationSettingsScope, UserPrivacySetting } from "../../../protocol/generated/td.ts";
import { reportError } from "../../base/reportError.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { pinErrorNotice } from "../../l10n/pinErrorNotice.ts";
import type { Account } from "../../models/Account.ts";
import type { OwnProfile } from "../../profile/edit/ownProfile.ts";
import type { ChoiceKind } from "../../tdlib/choices/choiceReaders.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";

/** As soon as the account is signed in, Telegram gets what the user chose in an earlier run. */
export function resumeChoices(account: Account): void {
  account.td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    if (update.authorization_state["@type"] !== "authorizationStateReady") return;
    // A name such as ["topicMuted", "-100", "5"] calls ways.topicMuted(account, "-100", "5"). The
    // calls aren't awaited, so the choices resume side by side, and the catch on each keeps one
    // failure from stopping the others.
    for (const [kind, ...about] of PendingChoices.namesIn(account.td))
      ways[kind](account, ...about).catch(reportError);
  });
}

/** For each kind of choice who takes it up again. Most runs need none of them, so they are loaded only then. */
const ways: Record<ChoiceKind, (account: Account, ...about: string[]) => Promise<void>> = {
  archived: (account, chatId) => resumeSwitch(account, "archived", Number(chatId)),
  muted: (account, chatId) => resumeSwitch(account, "muted", Number(chatId)),
  pinned: (account, chatId) => resumeSwitch(account, "pinned", Number(chatId)),
  // The ids are passed on as strings; resumeTopicSwitch makes numbers of them.
  topicMuted: (account, ...topic) => resumeTopicSwitch(account, "topicMuted", ...topic),
  topicPinned: (account, ...topic) => resumeTopicSwitch(account, "topicPinned", ...topic),

  async folder(account, folderId, chatId) {
    const { ChatFolderMembership } = await import("../../chatInfo/folders/ChatFolderMembership.ts");
    // The chat is requested and awaited before its membership is looked up. A failure of the
    // request isn't caught here and goes to reportError, while one of resume is shown.
    await account.chats.request(Number(chatId));
    const membership = ChatFolderMembership.of(account, Number(chatId));
    await membership.choiceOf(Number(folderId)).resume().catch(showFailure);
  },
  // The name holds no folder id: newFolders is resumed as one for the chat, unlike the choice for
  // a single folder above.
  async newFolder(account, chatId) {
    const { ChatFolderMembership } = await import("../../chatInfo/folders/ChatFolderMembership.ts");
    await ChatFolderMembership.of(account, Number(chatId)).newFolders.resume().catch(showFailure);
  },
  async member(account, chatId) {
    const { newMembers } = await import("../../components/overlay/newMembers.ts");
    await account.chats.request(Number(chatId));
    await newMembers(account, Number(chatId)).resume().catch(showFailure);
  },
  async liked(account, chatId, messageId) {
    const { PostLikes } = await import("../../chat/post/PostLikes.ts");
    const choice = PostLikes.of(account, Number(chatId)).choiceOf(Number(messageId));
    await choice.resume().catch(showFailure);
  },
  // Has its own notice for a failure, loaded together with the choice, in place of the general
  // showFailure.
  async contact({ td }, userId) {
    const { newContact, showNotAdded } = await import("../../profile/newContact.ts");
    await newContact(td, Number(userId)).resume().catch(showNotAdded);
  },
  async messagePins({ td }, chatId) {
    const { messagePins } = await import("../../chat/model/header/messagePins.ts");
    await messagePins(td, Number(chatId)).resume().catch(showFailure);
  },
  async reactions({ td }, chatId) {
    const { ownReactions } = await import("../../chat/model/actions/ownReactions.ts");
    await ownReactions(td, Number(chatId)).resume().catch(showFailure);
  },
  async ticked({ td }, chatId, messageId) {
    const { checklistTicks } = await import("../../chat/model/actions/checklistTicks.ts");
    await checklistTicks(td, Number(chatId), Number(messageId)).resume().catch(showFailure);
  },
  async chatAutoDelete({ td }, chatId) {
    const { chatAutoDelete } = await import("../../chatInfo/model/chatAutoDelete.ts");
    // With no catch here, a rejected resume reaches reportError in the listener. The settings
    // below do the same.
    await chatAutoDelete(td, Number(chatId)).resume();
  },

  async autoDelete({ td }) {
    const { autoDeleteSettings } = await import("../../settings/autoDelete/autoDeleteSettings.ts");
    await autoDeleteSettings(td).resume();
  },
  async inactivity({ td }) {
    const { inactivitySettings } = await import("../../settings/sessions/inactivitySettings.ts");
    await inactivitySettings(td).resume();
  },
  async joining({ td }, supergroupId) {
    const { joiningRules } = await import("../../administration/management/joiningRules.ts");
    await joiningRules(td, Number(supergroupId)).resume();
  },
  async notifications({ td }, scope) {
    const { scopeSettings } = await import("../../settings/notifications/scopeSettings.ts");
    // The cast checks nothing at run time: the scope goes on just as it stands in the choice's
    // name. The same holds for the privacy setting.
    await scopeSettings(td, scope as NotificationSettingsScope["@type"]).resume();
  },
  async permissions({ td }, chatId) {
    const { groupPermissions } = await import("../../administration/management/groupPermissions.ts");
    await groupPermissions(td, Number(chatId)).resume();
  },
  async privacy({ td }, setting) {
    const { privacySettings } = await import("../../settings/privacy/privacySettings.ts");
    await privacySettings(td, setting as UserPrivacySetting["@type"]).resume();
  },
  async profile(account, piece) {
    const { ownProfile } = await import("../../profile/edit/ownProfile.ts");
    // The piece is the property name in OwnProfile, so renaming a property there leaves choices
    // kept under the old name without a match.
    await ownProfile(account)[piece as keyof OwnProfile].resume();
  },
  async status(account) {
    const { ownStatus } = await import("../../stickers/status/ownStatus.ts");
    await ownStatus(account).resume();
  },
  async title({ td }, chatId) {
    const { groupTitle } = await import("../../administration/management/groupNames.ts");
    await groupTitle(td, Number(chatId)).resume();
  },
  // Both ids are numbers in the end, so the type checker wouldn't notice if they changed places.
  // Their order must be the one in the choice's name.
  async username({ td }, chatId, supergroupId) {
    const { groupUsername } = await import("../../administration/management/groupNames.ts");
    await groupUsername(td, Number(chatId), Number(supergroupId)).resume();
  },
};

/**
 * The ids are optional because a spread string[] promises no length. A name of these kinds needs
 * both, since Number(undefined) is NaN and would match no topic.
 */
async function resumeTopicSwitch(
  { topics }: Account,
  which: "topicMuted" | "topicPinned",
  chatId?: string,
  topicId?: string,
): Promise<void> {
  // The switches belong to the topics of one chat, so the chat is looked up first and the topic
  // then within its switches.
  const { switches } = topics.of(Number(chatId));
  await switches.of(which, Number(topicId)).resume().catch(showFailure);
}

async function resumeSwitch(
  { chats }: Account,
  which: "archived" | "muted" | "pinned",
  chatId: number,
): Promise<void> {
  // The switch is looked up only after the request for its chat has ended. If the request fails,
  // nothing is resumed and the error goes to reportError.
  await chats.request(chatId);
  // A failed pin gets a notice made from its error; the other two use the general one.
  const tell = (error: unknown) =>
    which === "pinned" ? showToast(pinErrorNotice(error)) : showFailure(error);
  await chats.switches.choiceOf(which, chatId).resume().catch(tell);
}
