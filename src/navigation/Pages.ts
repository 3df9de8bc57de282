import type { ReactNode } from "react";
import type { UserPrivacySetting } from "../../protocol/generated/td.ts";
import type { ListContent } from "../chat/model/writing/FormContents.ts";
import type { UnfinishedForm } from "../chat/model/writing/UnfinishedForm.ts";
import type { PictureEdits } from "../imageEditor/PictureEdits.ts";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import type { MiniAppLaunchArgs } from "../miniApps/MiniAppLaunchArgs.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import type { ChatSummary } from "../records/ChatSummary.ts";
import type { ProxyConfig } from "../tdlib/connection/ProxyConfig.ts";
import type { WaitingPlace } from "./useUnfinished.ts";

/**
 * Every page that one feature opens of another: what it takes and what it gives back when it closes.
 * Features open pages by name (`navigator.push("chat", { … })`) and never import each other's views;
 * `src/app/pageLoaders.ts` says where each page lives. Adding a page means a line here and one there.
 */
export interface Pages {
  countryPicker: Page<object, { readonly isoCode: string; readonly dialCode: string }>;
  proxySettings: Page<{ fromLogin?: boolean; showRescueGuide?: boolean; showBack?: boolean }>;
  /** The form for a new proxy, or for one of the user's. */
  proxyEdit: Page<{ proxy?: ProxyConfig }>;
  /** True once a proxy was found and turned on. */
  networkRescue: Page<object, boolean>;
  /** Saved sessions; from the login screen only those of accounts that aren't signed in. */
  accountBackup: Page<{ fromLogin?: boolean }>;
  /** True once they were saved. Without them, a build that brings none can't sign in. */
  apiCredentials: Page<{ isNeeded?: boolean }, boolean>;
  /** The list of all settings, which opens the pages below it. */
  settings: Page;
  notificationSettings: Page;
  privacySecurity: Page;
  /** Whom one of Telegram's privacy settings lets in. */
  privacyRule: Page<{ title: AnyKey; setting: UserPrivacySetting["@type"] }>;
  activeSessions: Page;
  blockedUsers: Page;
  autoDelete: Page;
  appLockSettings: Page;
  generalSettings: Page;
  languageSettings: Page;
  /** The program's own language. */
  zelkLanguage: Page;
  /** Whose words some texts of Telegram have. */
  telegramLanguage: Page;
  /** Clean mode, ghost mode, shortcuts and tabs. */
  featureSettings: Page;
  keywordBlocker: Page;
  appearance: Page;
  displaySettings: Page;
  appIcon: Page;
  emojiFont: Page;
  /** Leads to the pages for each kind of font. */
  fontSettings: Page;
  /** The fonts of texts, in the order in which they are tried. */
  textFonts: Page;
  /** The family that the user chose, in stored form. */
  addFont: Page<object, string>;
  monospaceFont: Page;
  /** Downloaded fonts, and the room they take. */
  fontCache: Page;
  /** The service that writes summaries. */
  summarySettings: Page;
  about: Page;
  legalDocument: Page<{ document: "privacy" | "terms" | "licenses" }>;
  /** True once another device was let in. */
  qrLoginScanner: Page<object, boolean>;
  /** A user; the name is shown until the profile is known. `showsBack` is true when absent. */
  profile: Page<{ userId: number; name: string; showsBack?: boolean }>;
  /**
   * The conversation, at a message if one is named; the seed is shown until the history is there. A bot gets the
   * parameter when the user starts it.
   */
  chat: Page<ChatTarget & { seedMessage?: ChatMessage; startParameter?: string } & ChatFrame>;
  /** What belongs to a chat: members, media, settings. True once the chat itself is deleted. */
  chatInfo: Page<{ chatId: number; title: string }, boolean>;
  /** Not a page to open but a piece of a chat, which shows what settings of the look do. */
  chatSample: Page;
  /** The same, with all that every chat is built of. */
  chatRehearsal: Page;
  /** Shown as a sheet. */
  chatSummary: Page<{ chatId: number; title: string }>;
  /** Whether and when a chat gets its daily summary; shown as a sheet. */
  dailySummary: Page<{ chatId: number }>;
  /** One forum as topic feeds, beginning with all topics unless one is named. */
  topicChat: Page<{
    chat: ChatSummary;
    topicId?: number;
    isFromChat?: boolean;
    /** True when absent. */
    showsBack?: boolean;
    /** Instead of a page with the forum's messages. */
    onShowChat?: () => void;
  }>;
  /** A forum's members, switches and the way out of it; true once the user left. */
  topicChatSettings: Page<{ chatId: number; title: string }, boolean>;
  /** The merged posts of the given channels, or of all that the user joined; `showsBack` is true when absent. */
  channelMoments: Page<{
    title: AnyKey;
    channelIds?: readonly number[];
    showsBack?: boolean;
    /** Instead of a page over the feed. */
    onOpenPost?: (page: PageRef) => void;
  }>;
  /** A channel's post with its comments; `showsBack` is true when absent. */
  channelPost: Page<{ chatId: number; messageId: number; showsBack?: boolean }>;
  /** A post for one of the given channels, or of all in which the user may post. */
  newPost: Page<{ channelIds?: readonly number[] }>;
  postSearch: Page<{ channelIds?: readonly number[] }>;
  /** The stories of one chat, and after them those of the next ones. */
  stories: Page<{ chatId: number }>;
  /** Where the chosen chats appear is up to the caller; without that they open over the page. */
  search: Page<{ onOpenChat?: (chat: ChatTarget) => void }>;
  archivedChats: Page<{ onOpenChat?: (chat: ChatTarget) => void }>;
  /** The chat that the user chose; its options are off unless they were offered. */
  chatPicker: Page<
    {
      titleKey: TextKey;
      showForwardOptions?: boolean;
      /** Lets them say where in a forum, for what goes into one of its topics. */
      chooseTopic?: (chatId: number) => Promise<number | undefined>;
    },
    ChatPickerResult
  >;
  /** `showsBack` is true when absent. */
  readLaterInbox: Page<{ showsBack?: boolean }>;
  addPeople: Page<{ onOpenChat?: (chat: ChatTarget) => void }>;
  createGroup: Page;
  /** The second step: who will belong to the group is chosen. */
  nameGroup: Page<{ userIds: readonly number[] }>;
  createChannel: Page;
  /** Contacts to choose from. It never closes itself: `onSubmit` decides what follows. */
  contactPicker: Page<{
    title: AnyKey;
    onSubmit: (userIds: readonly number[]) => Promise<void>;
    kept?: WaitingPlace<readonly number[]>;
    /** On the button as long as nobody is chosen. */
    doneLabel?: AnyKey;
    onSkip?: () => void;
  }>;
  /** The code that leads to a user, group or channel; the signed-in user's own without a chat. */
  qrCode: Page<{ name: string; chatId?: number }>;
  /** All profile photos of a user; `showsBack` is true when absent. */
  profileAlbum: Page<{ userId: number; showsBack?: boolean }>;
  editProfile: Page;
  /** The id of one of Telegram's accent colours; -1 for none. */
  accentColorPicker: Page<
    {
      title: AnyKey;
      description: AnyKey;
      selectedId: number | undefined;
      allowDefault: boolean;
      kept?: WaitingPlace<number | undefined>;
    },
    number
  >;
  /** One text to edit; it comes back trimmed. */
  editField: Page<
    {
      title: AnyKey;
      text: string;
      /** Whoever opens the page empties it once they have the result. */
      kept?: WaitingPlace<string>;
      hint?: AnyKey;
      /** Fixed, before the field. */
      prefix?: string;
      isMultiline?: boolean;
      maxLength?: number;
      /** Without suggestions and corrections, as for user names. */
      isVerbatim?: boolean;
    },
    string
  >;
  /** Which of the user's folders hold the chat. */
  chatFolders: Page<{ chatId: number }>;
  chatMembers: Page<{ chatId: number }>;
  addMembers: Page<{ chatId: number }>;
  groupManagement: Page<{ chatId: number; title: string }>;
  /** What the administrators did. */
  eventLog: Page<{ chatId: number }>;
  /** The path of the edited copy, which is a new temporary file. */
  imageEditor: Page<
    {
      path: string;
      isSquareAvatar?: boolean;
      /** To go on with. */
      edits?: PictureEdits;
      /** Told of every step, and of nothing once the user has thrown them away. */
      onEdit?: (edits: PictureEdits | undefined) => void;
    },
    string
  >;
  /** The point that the user chose. The map begins at `center`, and goes to where the user is once that is known. */
  locationPicker: Page<
    {
      center: { latitude: number; longitude: number };
      findsUser?: boolean;
      /** Nobody is asked what the place is called. */
      isSecret?: boolean;
      /** The point that the user went to. */
      kept?: WaitingPlace<{ latitude: number; longitude: number }>;
    },
    { readonly latitude: number; readonly longitude: number }
  >;
  pollComposer: Page<ListFormInput>;
  checklistComposer: Page<ListFormInput>;
  /** Opened by `MiniAppLauncher` alone. Gives the mini app's address when only a browser can show it. */
  miniApp: Page<{ launch: MiniAppLaunchArgs }, string>;
  /** The pictures, files, links, voice notes, videos and music of one chat, or of all chats when its id is 0. */
  sharedMedia: Page<{
    chatId: number;
    title: string;
    /** From 0: photos and videos, files, links, voice notes, videos, music. */
    initialTab: number;
    titleKey: AnyKey;
    hideTabs?: boolean;
    /** True when absent. */
    showsBack?: boolean;
  }>;
  /** Music of all chats. The page closes with the one that was chosen, or once `onSendAudio` gives true. */
  audioSearch: Page<
    {
      initialQuery?: string;
      onSendAudio?: (chatId: number, message: ChatMessage) => Promise<boolean>;
      onPickLocalAudio?: () => Promise<void>;
    },
    { readonly chatId: number; readonly message: ChatMessage }
  >;
  /** Where a message says that somebody or something is. */
  location: Page<{ message: ChatMessage }>;
  stickerSet: Page<{ setId: bigint }>;
  /** One message's sticker, large. */
  sticker: Page<{ message: ChatMessage }>;
  /** Shown as a sheet. */
  scheduledMessages: Page<{ chatId: number }>;
  /** Of one topic, if it is named. */
  pinnedMessages: Page<{ chatId: number; topicId?: number; title: string }>;
  translationSettings: Page;
  /** In one topic, if it is named. */
  chatSearch: Page<{ chatId: number; topicId?: number; title: string }>;
  /** A forum's topics; the other chats can be chosen beside them. */
  forumTopics: Page<{ chats: readonly ChatSummary[]; selected: ChatSummary }>;
}

/** A heading and a list below it that somebody writes for a chat. */
export interface ListFormInput {
  /** Where it begins, and what it is kept in while it is being written. */
  readonly form: Pick<UnfinishedForm<ListContent>, "content" | "keep">;
  /** The page closes once this has taken everything; when it gives false, all that was typed stays. */
  readonly onSubmit: (heading: string, entries: readonly string[]) => Promise<boolean>;
}

/** How a conversation stands in the layout around it; without any of this it fills a page of its own. */
export interface ChatFrame {
  /** True when absent. */
  readonly showsBack?: boolean;
  /** 48 when absent. */
  readonly headerHeight?: number;
  /** True when absent. */
  readonly showHeaderBorder?: boolean;
  /** A strip below the header. */
  readonly headerAccessory?: ReactNode;
  /** Instead of a page with the forum's topics. */
  readonly onOpenTopicMode?: (topicId?: number) => void;
  /** Instead of closing the page. */
  readonly onClose?: () => void;
}

/** A chat to open, and the message to show first. */
export interface ChatTarget {
  readonly chatId: number;
  readonly title: string;
  /** Only this topic of a forum. */
  readonly topicId?: number;
  readonly messageId?: number;
}

export interface ChatPickerResult {
  readonly chat: ChatSummary;
  readonly topicId?: number;
  readonly options: { readonly removeCaption: boolean; readonly sendCopy: boolean };
}

export interface Page<Input extends object = object, Result = void> {
  input: Input;
  result: Result;
}

export type PageName = keyof Pages;

/** A page to be opened: what callers hand on who let somebody else decide where it appears. */
export type PageRef = { [K in PageName]: { readonly name: K; readonly input: Pages[K]["input"] } }[PageName];

export function pageRef<K extends PageName>(name: K, input: Pages[K]["input"]): PageRef {
  return { name, input } as PageRef;
}
