/*
 * Builds the whole set of stores and controllers for one TdAccount and ties them together. People,
 * blocked people and the message filter come first, because the chat store and the account object
 * are built from them. Once the object is complete, the followers are attached to it; they and the
 * listener set up at the start act on later updates, so a sign-in sets off the return of unsent
 * messages and the resuming of choices and reads.
 */
import { ForumTopics } from "../../channels/topics/ForumTopics.ts";
import type { PrepareLocalMedia } from "../../chat/model/ChatModelServices.ts";
import { returnUnsent } from "../../chat/model/outbox/returnUnsent.ts";
import { ReplyKeyboards } from "../../chat/model/ReplyKeyboards.ts";
import { followChats } from "../../chat/model/writing/followChats.ts";
import { ChatAnchors } from "../../chat/screen/state/ChatAnchors.ts";
import { ChatStore } from "../../chats/store/ChatStore.ts";
import { NewChat } from "../../creation/NewChat.ts";
import type { Account } from "../../models/Account.ts";
import { NewPost } from "../../moments/creation/NewPost.ts";
import { StoryStore } from "../../moments/stories/StoryStore.ts";
import { ChatDeepLinkController } from "../../navigation/ChatDeepLinkController.ts";
import { BlockedPeople } from "../../people/BlockedPeople.ts";
import { Contacts } from "../../people/Contacts.ts";
import { People } from "../../people/People.ts";
import { type TextBlocker, UnwantedMessages } from "../../people/UnwantedMessages.ts";
import { ReadLaterStore } from "../../readLater/ReadLaterStore.ts";
import { CustomEmojiCenter } from "../../stickers/emoji/CustomEmojiCenter.ts";
import { EmojiStore } from "../../stickers/stores/EmojiStore.ts";
import { StickerStore } from "../../stickers/stores/StickerStore.ts";
import { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { resumeChoices } from "./resumeChoices.ts";
import { resumeReads } from "./resumeReads.ts";

/** Makes what belongs to an account. Those that come first hear of each update first. */
export function createAccount(
  td: TdAccount,
  keywordBlocker: TextBlocker,
  prepareLocalMedia?: PrepareLocalMedia,
  isOnDisk: (path: string) => Promise<boolean> = async () => true,
): Account {
  const people = new People(td);
  // The callback uses the account declared further down, so no update may reach it before that
  // declaration has run. It is registered ahead of the listeners of resumeChoices and resumeReads.
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    if (update.authorization_state["@type"] === "authorizationStateReady") returnUnsent(account);
  });
  // What goes through resources.add is handed to the account's resources and comes back for use
  // here. The order is fixed: the filter needs the blocked people, and the chat store needs the
  // filter.
  const blocked = td.resources.add(new BlockedPeople(td));
  const unwanted = td.resources.add(new UnwantedMessages(blocked, keywordBlocker));
  const chats = td.resources.add(new ChatStore(td, people, unwanted));
  // Without an isOnDisk from the caller, the file center is told of each path that it is there.
  const account: Account = {
    td,
    prepareLocalMedia,
    people,
    blocked,
    unwanted,
    contacts: td.resources.add(new Contacts(td, people)),
    chats,
    topics: new ForumTopics({ td, people, chats, unwanted }),
    replyKeyboards: new ReplyKeyboards(td),
    files: new TdFileCenter(td, isOnDisk),
    stickers: td.resources.add(new StickerStore(td)),
    emojiPacks: td.resources.add(new EmojiStore(td)),
    customEmoji: new CustomEmojiCenter(td),
    chatDeepLinks: new ChatDeepLinkController(),
    chatAnchors: new ChatAnchors(),
    newChats: { group: new NewChat({ td, people }, false), channel: new NewChat({ td, people }, true) },
    newPost: td.resources.add(new NewPost(td)),
    stories: td.resources.add(new StoryStore(td)),
    readLater: new ReadLaterStore(td.preferences),
  };
  // These take the finished account, so they can't move above the object.
  followChats(account);
  resumeChoices(account);
  resumeReads(account);
  return account;
}
