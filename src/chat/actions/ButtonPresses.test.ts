import { afterEach, expect, it, vi } from "vitest";
import type { botInfo, botMenuButton } from "../../../protocol/generated/td.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { Navigator } from "../../navigation/Navigator.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageButton } from "../../records/MessageButton.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdAnswer } from "../../tdlib/TdObject.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { parseBotInfo } from "../model/header/parseBotInfo.ts";
import { ButtonPresses } from "./ButtonPresses.ts";

type Answer = TdAnswer<"getCallbackQueryAnswer">;

const unsupported = "This button isn’t supported yet";
const answer = (fields: Partial<Answer>): Answer => ({
  "@type": "callbackQueryAnswer",
  text: "",
  show_alert: false,
  url: "",
  ...fields,
});

/** What pressing did: the link it followed, the text it sent, and what it said. */
function pressing(
  answered: () => Promise<Answer> = () => Promise.reject(new TdError(502, "The bot is not responding")),
) {
  const did: string[] = [];
  const vm = {
    chatId: 5,
    title: "Bot",
    isBot: true,
    peerUserId: 5,
    account: {
      td: { clock: { now: 0 }, connectionNews: 0, whenUpToDate: () => Promise.resolve() },
      replyKeyboards: { setterIn: () => undefined },
    },
    allows: () => true,
    hurdle: () => undefined,
    slowModeEnd: 0,
    paidMessageStarCount: 0,
    agreeToPrice() {},
    isDisposed: false,
    message: (_: number): ChatMessage | undefined => ({ ...message, buttonRows: [[callback]] }),
    wasDeleted: (_: number) => false,
    answerCallbackButton: answered,
    sendKeyboardButtonText: (text: string) => did.push(`sends ${text}`),
  };
  const links = { open: async (_: Navigator, link: string) => void did.push(`opens ${link}`) };
  const miniApps = {
    openFromButton: async ({ botUserId }: { botUserId: number }, url: string) =>
      void did.push(`app of ${botUserId}: ${url}`),
    openFromReplyKeyboard: async (botUserId: number, text: string, url: string) =>
      void did.push(`app of ${botUserId} for "${text}": ${url}`),
  };
  const navigator = new Navigator();
  const presses = new ButtonPresses(vm as unknown as ChatViewModel, navigator, links, miniApps);
  const shown = appOverlay.toasts.length;
  const outcome = () => [...did, ...appOverlay.toasts.slice(shown).map(({ text }) => text)].join("; ");
  return { presses, vm, navigator, outcome };
}

const message = ChatMessage.create({ id: 1 });
const button = (type: string, fields: Partial<MessageButton> = {}): MessageButton => ({
  text: "Go",
  type,
  isKeyboardButton: false,
  ...fields,
});

afterEach(() => {
  vi.useRealTimers();
  for (const toast of appOverlay.toasts) appOverlay.removeToast(toast);
});

it.each<[string, Partial<MessageButton>, string]>([
  ["Url", { url: "https://example.org" }, "opens https://example.org"],
  ["Url", { url: "javascript:alert(1)" }, unsupported],
  ["Url", { url: "file:///etc/passwd" }, unsupported],
  ["LoginUrl", { url: "tg://resolve?domain=ana" }, "opens tg://resolve?domain=ana"],
  ["User", { userId: 7, copyText: "x" }, "opens tg://user?id=7"],
  ["WebApp", { url: "https://T.me/bot/app" }, "opens https://T.me/bot/app"],
  ["WebApp", { url: "https://example.org/?from=t.me/" }, "app of 5: https://example.org/?from=t.me/"],
  ["WebApp", {}, unsupported],
  ["SwitchInline", { query: "" }, "Inline switch buttons aren’t supported yet"],
  ["OfTomorrow", {}, unsupported],
  ["Callback", { data: "aGk=" }, "Action failed: The bot doesn’t answer"],
  ["Buy", {}, "Payments can’t be made in Zelk. Open this chat in another Telegram app"],
  ["CallbackGame", {}, "Games can’t be played in Zelk. Open this chat in another Telegram app"],
  [
    "CallbackWithPassword",
    { data: "aGk=" },
    "This button needs your Telegram password, which Zelk doesn’t ask for. Open this chat in another Telegram app",
  ],
])("a button of the type %s with %j", async (type, fields, expected) => {
  const { presses, outcome } = pressing();
  await presses.pressInline(message, button(`inlineKeyboardButtonType${type}`, fields));
  expect(outcome()).toBe(expected);
});

it.each([
  ["https://example.org/shop", "app of 5: menu://https://example.org/shop"],
  ["https://t.me/bot/app", "opens https://t.me/bot/app"],
])("a bot's menu that leads to %s", async (address, expected) => {
  const { presses, outcome } = pressing();
  const menu_button: botMenuButton = { "@type": "botMenuButton", text: "Shop", url: `menu://${address}` };
  const { menu } = parseBotInfo({ commands: [], menu_button } as unknown as botInfo);
  expect(menu?.address).toBe(address);
  await presses.openMenuApp(menu);
  expect(outcome()).toBe(expected);
});

const callback = button("inlineKeyboardButtonTypeCallback", { data: "aGk=" });

it.each<[Partial<Answer>, string]>([
  [{ text: "Noted" }, "Noted"],
  [{ text: "Noted", url: "https://example.org" }, "opens https://example.org"],
  [{ text: "Noted", url: "javascript:alert(1)" }, unsupported],
  [{}, ""],
])("a bot that answers %j", async (fields, expected) => {
  const { presses, outcome } = pressing(async () => answer(fields));
  await presses.pressInline(message, callback);
  expect(outcome()).toBe(expected);
});

it("stops waiting for a bot that never answers", async () => {
  vi.useFakeTimers();
  const { presses, outcome } = pressing(() => new Promise(() => {}));
  const pressed = presses.pressInline(message, callback);
  await vi.advanceTimersByTimeAsync(60_000);
  await pressed;
  expect(outcome()).toBe("Action failed: The bot doesn’t answer");
});

it("says that a bot failed only if it had a line for long enough, and asks it once", async () => {
  vi.useFakeTimers();
  const { presses, vm, outcome } = pressing(() => new Promise(() => {}));
  const { td } = vm.account;
  let connect = () => {};
  const line = new Promise<void>((resolve) => (connect = resolve));
  td.whenUpToDate = () => line;
  const ask = vi.spyOn(vm, "answerCallbackButton");
  void presses.pressInline(message, callback);
  const pressed = presses.pressInline(message, { ...callback, text: `${callback.text} 12` });
  await vi.advanceTimersByTimeAsync(60_000);
  connect();
  await vi.advanceTimersByTimeAsync(20_000);
  td.connectionNews++;
  await vi.advanceTimersByTimeAsync(20_000);
  expect(outcome()).toBe("");
  await vi.advanceTimersByTimeAsync(20_000);
  await pressed;
  expect(outcome()).toBe("Action failed: The bot doesn’t answer");
  expect(ask).toHaveBeenCalledTimes(1);
});

it("doesn’t complain of a bot that changes its button in place of an answer", async () => {
  vi.useFakeTimers();
  const { presses, outcome } = pressing(() => new Promise(() => {}));
  for (const text of ["Off", "On", "Off", "On"]) {
    const next = { ...callback, text };
    const changed = { ...message, buttonRows: [[next]] };
    void presses.awaitAnswer(changed, next);
    if (text === "Off") void presses.pressInline(changed, next);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  expect(outcome()).toBe("");
});

const slow = "Action failed: The bot doesn’t answer";

it.each<[string, Partial<ChatMessage> | undefined, string]>([
  ["changes its words", { text: "2 tickets", buttonRows: [[callback]] }, ""],
  ["takes the button away", { buttonRows: [[{ ...callback, data: "" }]] }, ""],
  ["deletes its message", undefined, ""],
  ["isn’t heard of elsewhere in the chat", undefined, slow],
])("once the bot %s in place of an answer", async (_, fields, expected) => {
  vi.useFakeTimers();
  const { presses, vm, outcome } = pressing(() => new Promise(() => {}));
  void presses.pressInline(message, callback);
  vm.message = () => fields && { ...message, ...fields };
  vm.wasDeleted = () => expected === "";
  await vi.advanceTimersByTimeAsync(60_000);
  expect(outcome()).toBe(expected);
});

it("says what Telegram refused though the bot changes its words all the time", async () => {
  const { presses, vm, outcome } = pressing(async () => {
    vm.message = () => ({ ...message, text: "13 votes", buttonRows: [[callback]] });
    throw new TdError(429, "Too Many Requests: retry after 30");
  });
  await presses.pressInline(message, callback);
  expect(outcome()).toContain("30 seconds");
});

it("says nothing once the conversation is closed", async () => {
  const { presses, vm, outcome } = pressing(async () => {
    vm.isDisposed = true;
    return answer({ text: "Too late", url: "https://example.org" });
  });
  await presses.pressInline(message, callback);
  expect(outcome()).toBe("");
});

it.each<[Partial<Answer>, string]>([
  [{ text: "Booked", show_alert: true }, "Booked"],
  [{ url: "https://example.org" }, ""],
])("a late answer with %j opens nothing over the next page", async (fields, expected) => {
  const { presses, navigator, outcome } = pressing(async () => {
    void navigator.push("settings", {});
    return answer(fields);
  });
  await presses.pressInline(message, callback);
  expect([outcome(), appOverlay.modals]).toEqual([expected, []]);
});

it.each<[string, string]>([
  ["keyboardButtonTypeText", "sends Go"],
  ["", "sends Go"],
  ["keyboardButtonTypeRequestPhoneNumber", unsupported],
  ["keyboardButtonTypeRequestLocation", unsupported],
])("two quick taps on a key of the type %j count once", async (type, expected) => {
  const { presses, outcome } = pressing();
  const key = { ...button(type), isKeyboardButton: true };
  await Promise.all([presses.pressReply(key), presses.pressReply(key)]);
  expect(outcome()).toBe(expected);
});
