import type { Page } from "playwright-core";
import { idOf } from "../../simulator/world/people.ts";
import type { PageName, Pages } from "../../src/navigation/Pages.ts";
import type { ChatMessage } from "../../src/records/ChatMessage.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

const person = { userId: idOf("ana"), name: "Ana Ferreira" };
const group = { chatId: -1_001_420_000_900, title: "Scrapbook" };
const forum = { chatId: -1_001_420_000_700, title: "Community Garden" };
const channel = { chatId: -1_001_420_000_800 };
const place = { latitude: 41.15, longitude: -8.61 };
const list = {
  form: { content: { heading: "What to eat", entries: ["Soup", "Bread"] }, keep: null as never },
};
const title = "chatForwardToTitle";

/** What each page is opened with; null for those that only open with something that another page has. */
const inputs: { readonly [K in PageName]: Partial<Pages[K]["input"]> | null } = {
  about: {},
  accentColorPicker: { title, description: title, selectedId: 3, allowDefault: true },
  accountBackup: {},
  activeSessions: {},
  addFont: {},
  addMembers: group,
  addPeople: {},
  apiCredentials: {},
  appearance: {},
  appIcon: {},
  appLockSettings: {},
  archivedChats: {},
  audioSearch: {},
  autoDelete: {},
  blockedUsers: {},
  channelMoments: { title },
  channelPost: channel,
  chat: group,
  chatFolders: group,
  chatInfo: group,
  chatMembers: group,
  chatPicker: { titleKey: title, showForwardOptions: true },
  chatRehearsal: {},
  chatSample: {},
  chatSearch: group,
  chatSummary: group,
  checklistComposer: list,
  contactPicker: { title },
  countryPicker: {},
  createChannel: {},
  createGroup: {},
  dailySummary: group,
  displaySettings: {},
  editField: { title, text: "Likes soup" },
  editProfile: {},
  emojiFont: {},
  eventLog: group,
  featureSettings: {},
  fontCache: {},
  fontSettings: {},
  forumTopics: {},
  generalSettings: {},
  groupManagement: group,
  imageEditor: null,
  keywordBlocker: {},
  languageSettings: {},
  legalDocument: { document: "terms" },
  location: { message: { location: place } as ChatMessage },
  locationPicker: { center: place },
  miniApp: null,
  monospaceFont: {},
  nameGroup: { userIds: [person.userId] },
  networkRescue: {},
  newPost: {},
  notificationSettings: {},
  pinnedMessages: group,
  pollComposer: list,
  postSearch: {},
  privacyRule: { title, setting: "userPrivacySettingShowStatus" },
  privacySecurity: {},
  profile: person,
  profileAlbum: person,
  proxyEdit: {},
  proxySettings: {},
  qrCode: { name: person.name },
  qrLoginScanner: {},
  readLaterInbox: {},
  scheduledMessages: group,
  search: {},
  settings: {},
  sharedMedia: { ...group, initialTab: 0, titleKey: title },
  sticker: null,
  stickerSet: null,
  stories: { chatId: idOf("ulla") },
  summarySettings: {},
  telegramLanguage: {},
  textFonts: {},
  topicChat: {},
  topicChatSettings: forum,
  translationSettings: {},
  zelkLanguage: {},
};

/** All that can be opened alone, as whoever tries something on every page goes through them. */
export const everyPage = (Object.keys(inputs) as PageName[]).filter((name) => inputs[name]);

/** Opens it over everything; `program.closePages()` ends it. */
export async function openAlone(page: Page, name: PageName): Promise<void> {
  await page.evaluate(
    async ([name, input]) => {
      const { chats, td } = program.models!.openAccounts.active;
      const chat = chats.list("main").find(({ chatId }) => chatId === input.forum)!;
      // What only a page itself can give.
      const given = { chat, chats: [chat], selected: chat, onSubmit: async () => true, ...input };
      if (name === "channelPost") {
        const { last_message } = await td.query({ "@type": "getChat", chat_id: input.channel });
        Object.assign(given, { messageId: last_message!.id });
      }
      program.open(name as "settings", given);
    },
    [name, { forum: forum.chatId, channel: channel.chatId, ...inputs[name] }] as const,
  );
  // Its code may still be on its way.
  await page.waitForFunction(() => {
    const shown = document.querySelectorAll("[data-presentation]:not([data-covered], [data-covered] *)");
    return [...shown].every((one) => one.textContent || one.querySelector("svg, img, canvas, video"));
  });
  await page.evaluate(rest);
}

/** Runs in the page: until nothing more comes. */
export function rest(): Promise<void> {
  return new Promise((resolve) => {
    const changes = new MutationObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(end, 80);
    });
    const end = () => {
      changes.disconnect();
      resolve();
    };
    let timer = setTimeout(end, 80);
    // Some pages never rest.
    setTimeout(end, 400);
    changes.observe(document, { subtree: true, childList: true });
  });
}

/** Runs in the page: false at the end. */
export function scrollOn(): boolean {
  return [...document.querySelectorAll(":not([inert], [inert] *)")]
    .filter(
      (one) => one.scrollHeight > one.clientHeight && /auto|scroll/.test(getComputedStyle(one).overflowY),
    )
    .map((one) => {
      const before = one.scrollTop;
      one.scrollTop += one.clientHeight * 0.8;
      return one.scrollTop > before;
    })
    .includes(true);
}
