/*
 * Ties the name of each page to a loader that yields its component. Importing this module is
 * enough: `registerPages` runs as the module is evaluated, so that has to happen before a page is
 * first opened by name. The loaders only run when they are called, and until then the modules
 * behind their dynamic imports aren't fetched on their account. `search` is the exception: its
 * view is imported statically and arrives together with this module. `satisfies` checks the table
 * against `PageLoaders` while the compiler keeps the precise type of each entry.
 */
import { SearchView } from "../chats/search/SearchView.tsx";
import { type PageLoaders, registerPages } from "../navigation/pageViews.ts";

/** Where the pages that features open by name live. */
registerPages({
  // The pattern of nearly all entries: wait for the module, then pick the component from its named
  // exports. The module system keeps a loaded module, so a second call gets the same component
  // without loading it again. If the import fails, the loader's promise rejects, and whoever
  // called it has to deal with that.
  countryPicker: async () => (await import("../auth/countries/CountryPickerView.tsx")).CountryPickerView,
  proxySettings: async () => (await import("../settings/proxy/ProxyView.tsx")).ProxyView,
  proxyEdit: async () => (await import("../settings/proxy/ProxyEditView.tsx")).ProxyEditView,
  // One of the pages that `GrowthFeaturesPrompt` opens, with `featureSettings` and
  // `summarySettings`. It refers to them by these keys and with empty parameters, so they must
  // work without any.
  networkRescue: async () =>
    (await import("../settings/proxy/rescue/NetworkRescueWizard.tsx")).NetworkRescueWizard,
  accountBackup: async () => (await import("../auth/backups/AccountBackupView.tsx")).AccountBackupView,
  apiCredentials: async () =>
    (await import("../settings/accounts/ApiCredentialsView.tsx")).ApiCredentialsView,
  appearance: async () => (await import("../settings/appearance/AppearanceView.tsx")).AppearanceView,
  displaySettings: async () =>
    (await import("../settings/display/DisplaySettingsView.tsx")).DisplaySettingsView,
  appIcon: async () => (await import("../settings/appIcon/AppIconSettingsView.tsx")).AppIconSettingsView,
  // Three language pages stand side by side, each with its own module: this one, `zelkLanguage`
  // and `telegramLanguage`. The key alone decides which of them opens.
  languageSettings: async () =>
    (await import("../settings/language/LanguageSettingsView.tsx")).LanguageSettingsView,
  zelkLanguage: async () =>
    (await import("../settings/language/ZelkLanguageSettingsView.tsx")).ZelkLanguageSettingsView,
  telegramLanguage: async () =>
    (await import("../settings/language/TelegramLanguageSettingsView.tsx")).TelegramLanguageSettingsView,
  // `Rehearsal` first waits for `preloadPage` with this key and only then draws the page, so that
  // the short time it stays mounted isn't spent on loading. Both of its uses must name the same
  // key as this entry.
  chatRehearsal: async () => (await import("../chat/screen/ChatRehearsal.tsx")).ChatRehearsal,
  chatSample: async () => (await import("../chat/bubbles/ChatSample.tsx")).ChatSample,
  imageEditor: async () => (await import("../imageEditor/ImageEditView.tsx")).ImageEditView,
  legalDocument: async () => (await import("../legal/LegalDocumentView.tsx")).LegalDocumentView,
  qrLoginScanner: async () => (await import("../auth/scanner/QrLoginScannerView.tsx")).QrLoginScannerView,
  // Separate from `chatRehearsal`, which has a module of its own: a change to what one entry loads
  // doesn't change the other.
  chat: async () => (await import("../chat/screen/ChatView.tsx")).ChatView,
  topicChat: async () => (await import("../channels/feed/TopicChatView.tsx")).TopicChatView,
  // Key and component needn't be named alike: here `topicChatSettings` yields `TopicSettingsView`.
  // Renaming a component touches its import here, while renaming a key touches each `pageRef`,
  // `push` or `preloadPage` that uses it.
  topicChatSettings: async () => (await import("../channels/feed/TopicSettingsView.tsx")).TopicSettingsView,
  forumTopics: async () =>
    (await import("../channels/browser/ForumTopicBrowserView.tsx")).ForumTopicBrowserView,
  chatInfo: async () => (await import("../chatInfo/ChatInfoView.tsx")).ChatInfoView,
  chatFolders: async () =>
    (await import("../chatInfo/folders/ChatFolderMembershipView.tsx")).ChatFolderMembershipView,
  groupManagement: async () =>
    (await import("../administration/management/GroupManagementView.tsx")).GroupManagementView,
  // Another pair whose names differ: look for `GroupManagementLogView` when following this key to
  // its code.
  eventLog: async () =>
    (await import("../administration/eventLog/GroupManagementLogView.tsx")).GroupManagementLogView,
  chatMembers: async () => (await import("../administration/members/ChatMembersView.tsx")).ChatMembersView,
  addMembers: async () => (await import("../administration/members/AddMembersView.tsx")).AddMembersView,
  contactPicker: async () => (await import("../contacts/picker/ContactPickerView.tsx")).ContactPickerView,
  chatSearch: async () => (await import("../chat/search/ChatSearchView.tsx")).ChatSearchView,
  pinnedMessages: async () => (await import("../chat/pinned/PinnedMessagesView.tsx")).PinnedMessagesView,
  scheduledMessages: async () => (await import("../chat/scheduled/ScheduledMessages.tsx")).ScheduledMessages,
  chatSummary: async () => (await import("../summary/SummarySheet.tsx")).SummarySheet,
  dailySummary: async () => (await import("../summary/DailySummarySheet.tsx")).DailySummarySheet,
  summarySettings: async () => (await import("../summary/SummarySettingsView.tsx")).SummarySettingsView,
  // Also opened by the test of `AppReviewPrompt`, which pushes it with empty parameters merely to
  // have something on the navigator.
  settings: async () => (await import("../settings/shell/SettingsShell.tsx")).SettingsShell,
  generalSettings: async () =>
    (await import("../settings/general/GeneralSettingsView.tsx")).GeneralSettingsView,
  // The clean mode entry of `GrowthFeaturesPrompt` leads here, not to a page of its own.
  featureSettings: async () =>
    (await import("../settings/features/FeatureSettingsView.tsx")).FeatureSettingsView,
  appLockSettings: async () => (await import("../settings/protection/AppLockView.tsx")).AppLockView,
  keywordBlocker: async () =>
    (await import("../settings/keywords/KeywordBlockerView.tsx")).KeywordBlockerView,
  about: async () => (await import("../settings/about/AboutView.tsx")).AboutView,
  translationSettings: async () =>
    (await import("../settings/translation/TranslationSettingsView.tsx")).TranslationSettingsView,
  fontSettings: async () => (await import("../settings/fonts/FontSettingsView.tsx")).FontSettingsView,
  textFonts: async () => (await import("../settings/fonts/text/TextFontView.tsx")).TextFontView,
  addFont: async () => (await import("../settings/fonts/picker/FontAddView.tsx")).FontAddView,
  // Its module lies in the same folder as that of `addFont`, but the two are loaded independently.
  monospaceFont: async () =>
    (await import("../settings/fonts/picker/MonospaceFontPickerView.tsx")).MonospaceFontPickerView,
  emojiFont: async () =>
    (await import("../settings/fonts/emoji/EmojiFontPickerView.tsx")).EmojiFontPickerView,
  fontCache: async () =>
    (await import("../settings/fonts/cache/FontCacheManagementView.tsx")).FontCacheManagementView,
  pollComposer: async () => (await import("../chat/composer/forms/PollComposerView.tsx")).PollComposerView,
  checklistComposer: async () =>
    (await import("../chat/composer/forms/ChecklistComposerView.tsx")).ChecklistComposerView,
  location: async () => (await import("../chat/location/LocationDetailView.tsx")).LocationDetailView,
  locationPicker: async () => (await import("../chat/location/LocationPickerView.tsx")).LocationPickerView,
  // `stickerSet` and `sticker` differ by little in name and lie in the same folder, yet yield
  // different components: `StickerSetDetailView` and `StickerViewer`.
  stickerSet: async () => (await import("../stickers/sets/StickerSetDetailView.tsx")).StickerSetDetailView,
  sticker: async () => (await import("../stickers/sets/StickerViewer.tsx")).StickerViewer,
  notificationSettings: async () =>
    (await import("../settings/notifications/NotificationSettingsView.tsx")).NotificationSettingsView,
  privacySecurity: async () =>
    (await import("../settings/privacy/PrivacySecurityView.tsx")).PrivacySecurityView,
  privacyRule: async () => (await import("../settings/privacy/PrivacyRuleView.tsx")).PrivacyRuleView,
  activeSessions: async () =>
    (await import("../settings/sessions/ActiveSessionsView.tsx")).ActiveSessionsView,
  blockedUsers: async () => (await import("../settings/blocked/BlockedUsersView.tsx")).BlockedUsersView,
  autoDelete: async () => (await import("../settings/autoDelete/AutoDeleteView.tsx")).AutoDeleteView,
  editProfile: async () => (await import("../profile/edit/EditProfileView.tsx")).EditProfileView,
  accentColorPicker: async () =>
    (await import("../profile/edit/AccentColorPickerView.tsx")).AccentColorPickerView,
  editField: async () => (await import("../profile/edit/EditFieldView.tsx")).EditFieldView,
  // Whoever opens it types on at once.
  search: async () => SearchView,
  archivedChats: async () => (await import("../chats/list/ArchivedChatsView.tsx")).ArchivedChatsView,
  sharedMedia: async () => (await import("../media/shared/SharedMediaView.tsx")).SharedMediaView,
  chatPicker: async () => (await import("../chats/picker/ChatPickerView.tsx")).ChatPickerView,
  audioSearch: async () => (await import("../media/sound/search/AudioSearchView.tsx")).AudioSearchView,
  addPeople: async () => (await import("../contacts/adding/AddPeopleView.tsx")).AddPeopleView,
  createGroup: async () => (await import("../creation/CreateGroupView.tsx")).CreateGroupView,
  // The component is called `CreateGroupFinalView`. It is loaded apart from `createGroup`, so
  // opening that page doesn't by itself run this loader.
  nameGroup: async () => (await import("../creation/CreateGroupFinalView.tsx")).CreateGroupFinalView,
  createChannel: async () => (await import("../creation/CreateChannelView.tsx")).CreateChannelView,
  profile: async () => (await import("../profile/ProfileDetailView.tsx")).ProfileDetailView,
  profileAlbum: async () => (await import("../profile/album/MyAlbumView.tsx")).MyAlbumView,
  qrCode: async () => (await import("../profile/qr/QRCodeView.tsx")).QRCodeView,
  // The Moments tab names this page as its `detail`, with a title and `showsBack: false`. Its
  // parameters therefore serve a page that stands beside a tab as well, where there is nothing to
  // go back to.
  channelMoments: async () => (await import("../moments/feed/ChannelMomentsView.tsx")).ChannelMomentsView,
  miniApp: async () => (await import("../miniApps/MiniAppPage.tsx")).MiniAppPage,
  readLaterInbox: async () => (await import("../readLater/ReadLaterInboxView.tsx")).ReadLaterInboxView,
  channelPost: async () => (await import("../moments/post/ChannelPostDetailView.tsx")).ChannelPostDetailView,
  newPost: async () => (await import("../moments/creation/NewPostView.tsx")).NewPostView,
  postSearch: async () => (await import("../moments/search/PostSearchView.tsx")).PostSearchView,
  // The component comes out of the module by its exact export name, so a renamed export shows up
  // here as a type error.
  stories: async () => (await import("../moments/stories/StoriesView.tsx")).StoriesView,
} satisfies PageLoaders);
