import { afterEach, beforeEach, expect, test } from "vitest";
import { composerAreaKind } from "../../src/chat/composer/area/composerAreaKind.ts";
import { TelegramLinkOpener } from "../../src/chat/links/TelegramLinkOpener.ts";
import { normalizeTelegramLink } from "../../src/chat/links/telegramLinks.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { SimulatedAccount } from "./SimulatedAccount.ts";

let account: SimulatedAccount;
let navigator: Navigator;

beforeEach(async () => {
  account = await SimulatedAccount.start();
  navigator = new Navigator();
});

afterEach(() => account.close());

const services = {
  offerProxy: async () => {},
  miniApps: {
    openMainOf: async (...what: string[]) => void opened.push(what),
    openNamed: async (...what: string[]) => void opened.push(what),
  },
};
const opened: string[][] = [];

/** The page that a link led to, or whether anything took it. */
async function follow(link: string): Promise<unknown> {
  navigator.popToRoot();
  const opener = new TelegramLinkOpener(navigator, account.account, services);
  const isTaken = await opener.open(normalizeTelegramLink(link)!);
  return navigator.top.page ?? isTaken;
}

test("links lead to chats, people, messages and pages", async () => {
  const oscar = { chatId: account.chatId("Oscar Nyström"), title: "Oscar Nyström" };
  expect(await follow("t.me/oscarn")).toMatchObject({ name: "chat", input: oscar });
  const { id } = (await account.open("Oscar Nyström")).messages.at(-1)!;
  expect(await follow(`https://t.me/oscarn/${id / 2 ** 20}`)).toMatchObject({
    input: { ...oscar, messageId: id },
  });
  const garden = await account.open("Community Garden");
  const { id: messageId, topicId } = garden.messages.at(-1)!;
  expect(topicId).toBeGreaterThan(0);
  expect(await follow(`https://t.me/communitygarden/${messageId / 2 ** 20}`)).toMatchObject({
    input: { chatId: garden.chatId, topicId, messageId },
  });
  expect(await follow(`tg://user?id=${oscar.chatId}`)).toMatchObject({ input: oscar });
  // What is meant for a bot is nothing to a person.
  for (const start of ["start", "startgroup"])
    expect(await follow(`t.me/oscarn?${start}=stop5`)).toEqual({ name: "chat", input: oscar });
  expect(await follow("t.me/addstickers/RoundFellows")).toMatchObject({ name: "stickerSet" });
});

test.each<[string, string, () => unknown, string | undefined]>([
  ["to a chat", "t.me/oscarn", () => navigator.push("settings", {}), "settings"],
  ["to a chat", "t.me/oscarn", () => navigator.restart(), undefined],
  ["to groups", "t.me/citytram_bot?startgroup=", () => navigator.push("settings", {}), "settings"],
])("a link %s (%s) that takes long leaves whoever went on alone", async (_, link, goOn, page) => {
  const opening = follow(link);
  goOn();
  await opening;
  expect(navigator.top.page?.name).toBe(page);
});

test("a link that is tapped twice opens one page", async () => {
  await Promise.all([follow("t.me/oscarn"), follow("t.me/oscarn")]);
  expect(navigator.entries).toHaveLength(2);
});

test("a link to a bot has it told something once the user starts it", async () => {
  const chatId = account.chatId("Tram Bot");
  expect(await follow("https://t.me/citytram_bot?start=stop5")).toMatchObject({
    name: "chat",
    input: { chatId, startParameter: "stop5" },
  });
  const conversation = await account.open("Tram Bot", { startParameter: "stop5" });
  expect(composerAreaKind(conversation)).toBe("botStart");
  const started = () => account.sent("sendMessage").map(({ input_message_content: content }) => content);
  expect(started()).toEqual([]);
  conversation.sendBotStart();
  await expect.poll(started).toMatchObject([{ text: { text: "/start stop5" } }]);
  expect(composerAreaKind(conversation)).toBe("input");
});

test.each(["", "stop5"])("a link for groups takes the bot into the chosen one (%j)", async (parameter) => {
  const [chatId, botId] = [account.chatId("Community Garden"), account.chatId("Tram Bot")];
  const isMember = async () => {
    const member_id = { "@type": "messageSenderUser", user_id: botId } as const;
    const { status } = await account.client.query({ "@type": "getChatMember", chat_id: chatId, member_id });
    return status["@type"] === "chatMemberStatusMember";
  };
  expect(await isMember()).toBe(false);
  const opening = follow(`https://t.me/citytram_bot?startgroup=${parameter}`);
  await expect.poll(() => navigator.top.page?.name).toBe("chatPicker");
  navigator.pop({ chat: { chatId } });
  expect(await opening).toMatchObject({ name: "chat", input: { chatId } });
  expect(await isMember()).toBe(true);
});

test("links to mini apps open them by the names of their bots", async () => {
  opened.length = 0;
  await follow("https://t.me/citytram_bot?startapp=stop5");
  await follow("https://t.me/citytram_bot/timetable?startapp=line2");
  expect(opened).toEqual([
    ["citytram_bot", "stop5"],
    ["citytram_bot", "timetable", "line2"],
  ]);
});

test("a link that nobody in the program can follow is left to the browser", async () => {
  expect(await follow("https://t.me/nobody_of_this_name")).toBe(false);
  expect(await follow("https://t.me/addstickers/Harbour")).toBe(false);
  expect(await follow("tg://passport?bot_id=1")).toBe(false);
});

test("a link into a private chat that the user isn't in says so", async () => {
  const { chatId } = await account.open("Slow Hikers");
  const ofKnown = `https://t.me/c/${String(chatId).slice(4)}/15`;
  expect(await follow(ofKnown)).toMatchObject({ name: "chat", input: { chatId, title: "Slow Hikers" } });
  expect(await follow("https://t.me/c/1234567/15")).toBe(true);
  expect(appOverlay.toasts.map(({ text }) => text)).toEqual(["Only members of that chat can see this"]);
});

test.each(["tg://user?id=99", "tg:resolve?domain=nobody_of_this_name"])(
  "%s, which only this program could follow, says that there is nobody",
  async (link) => {
    expect(await follow(link)).toBe(true);
    expect(appOverlay.toasts.at(-1)?.text).toBe("Action failed: This doesn’t exist, or no longer does");
  },
);

test("a link to a message that was deleted opens its chat, and says so", async () => {
  const chatId = account.chatId("Community Garden");
  expect(await follow("t.me/communitygarden/999999")).toMatchObject({ name: "chat", input: { chatId } });
  expect(appOverlay.toasts.at(-1)?.text).toBe("This doesn’t exist, or no longer does");
});

test("an invitation that has ended says so", async () => {
  expect(await follow("https://t.me/+EndedLongAgo12")).toBe(true);
  expect(appOverlay.toasts.at(-1)?.text).toBe("This invitation is no longer valid");
});

test("a link's text waits behind what the user had begun to write", async () => {
  const model = await account.open("Oscar Nyström");
  model.setDraft("My own words", []);
  model.onDisappear();
  model.dispose();
  await follow("https://t.me/oscarn?text=Read%20this");
  expect((await account.open("Oscar Nyström")).draftText).toBe("My own words\nRead this");
});
