import type { ForumTopics } from "../channels/topics/ForumTopics.ts";
import type { PrepareLocalMedia } from "../chat/model/ChatModelServices.ts";
import type { ReplyKeyboards } from "../chat/model/ReplyKeyboards.ts";
import type { ChatAnchors } from "../chat/screen/state/ChatAnchors.ts";
import type { ChatStore } from "../chats/store/ChatStore.ts";
import type { NewChat } from "../creation/NewChat.ts";
import type { NewPost } from "../moments/creation/NewPost.ts";
import type { StoryStore } from "../moments/stories/StoryStore.ts";
import type { ChatDeepLinkController } from "../navigation/ChatDeepLinkController.ts";
import type { BlockedPeople } from "../people/BlockedPeople.ts";
import type { Contacts } from "../people/Contacts.ts";
import type { People } from "../people/People.ts";
import type { UnwantedMessages } from "../people/UnwantedMessages.ts";
import type { ReadLaterStore } from "../readLater/ReadLaterStore.ts";
import type { CustomEmojiCenter } from "../stickers/emoji/CustomEmojiCenter.ts";
import type { EmojiStore } from "../stickers/stores/EmojiStore.ts";
import type { StickerStore } from "../stickers/stores/StickerStore.ts";
import type { TdFileCenter } from "../tdlib/files/TdFileCenter.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/**
 * Everything that belongs to one account. It is there before TDLib tells anything of the account, also while another
 * one is active, and ends with the account's client: nothing in it ever has to be reset.
 */
export interface Account {
  readonly td: TdAccount;
  /** Without it files go out as they are. */
  readonly prepareLocalMedia?: PrepareLocalMedia;
  readonly people: People;
  readonly blocked: BlockedPeople;
  readonly unwanted: UnwantedMessages;
  readonly contacts: Contacts;
  readonly chats: ChatStore;
  readonly topics: ForumTopics;
  readonly replyKeyboards: ReplyKeyboards;
  readonly files: TdFileCenter;
  readonly stickers: StickerStore;
  readonly emojiPacks: EmojiStore;
  readonly customEmoji: CustomEmojiCenter;
  /** Chats that something else than a view wants to open. */
  readonly chatDeepLinks: ChatDeepLinkController;
  /** Where the user left each chat. */
  readonly chatAnchors: ChatAnchors;
  /** What the user is about to make. */
  readonly newChats: { readonly group: NewChat; readonly channel: NewChat };
  readonly newPost: NewPost;
  readonly stories: StoryStore;
  readonly readLater: ReadLaterStore;
}
