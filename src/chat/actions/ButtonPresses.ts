import { TimeoutError } from "../../base/timing.ts";
import { copyText } from "../../components/copyText.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { MiniAppLauncher } from "../../miniApps/MiniAppLauncher.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessageButton } from "../../records/MessageButton.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { externalAddress } from "../links/externalAddress.ts";
import type { LinkOpener } from "../links/LinkOpener.ts";
import { normalizeTelegramLink } from "../links/telegramLinks.ts";
import { maySend } from "../maySend.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import type { BotMenuInfo } from "../model/records/BotMenuInfo.ts";
import { answerInTime, type BotAnswer } from "./answerInTime.ts";

const doubleClickMs = 400;

/** What bots were asked and haven't answered yet, wherever the user went meanwhile. */
const openQuestions = perAccount((_: TdAccount) => new Map<string, Promise<BotAnswer>>());
/** What the message said when its bot was asked; gone once the bot has changed its buttons. Many bots only do that. */
const saidThen = new WeakMap<Promise<BotAnswer>, string | undefined>();

/** What only other apps of Telegram can do. */
const elsewhere: Readonly<Record<string, TextKey>> = {
  inlineKeyboardButtonTypeBuy: "chatButtonPayment",
  inlineKeyboardButtonTypeCallbackGame: "chatButtonGame",
  inlineKeyboardButtonTypeCallbackWithPassword: "chatButtonPassword",
};

/** Does what the buttons of a bot are for, and says so when that isn't possible. */
export class ButtonPresses {
  private lastReply = { text: "", time: -doubleClickMs };
  /** What is told once, though several presses or rows may wait for it. */
  private readonly told = new WeakMap<Promise<BotAnswer>, Promise<void>>();

  constructor(
    private readonly vm: ChatViewModel,
    private readonly navigator: Navigator,
    private readonly links: Pick<LinkOpener, "open">,
    private readonly miniApps: Pick<MiniAppLauncher, "openFromButton" | "openFromReplyKeyboard">,
  ) {}

  /** A button below a message; kept when its work is done. */
  async pressInline(message: ChatMessage, button: MessageButton): Promise<void> {
    const { senderId } = message;
    const { url, userId = 0, copyText: copied, query } = button;
    if (MessageButton.isWebApp(button)) return this.openFromButton(url, button.text, senderId);
    if (url) return this.open(url, button.text);
    if (userId > 0) return this.open(`tg://user?id=${userId}`);
    if (copied) return copyText(copied, "topicPostContentCopied");
    const reason = elsewhere[button.type];
    if (reason) return showToast(reason);
    if (MessageButton.isCallback(button)) return this.ask(message, button);
    showToast(query === undefined ? "chatButtonUnsupported" : "chatInlineSwitchButtonUnsupported");
  }

  /** A button of the keyboard below the input field. */
  async pressReply(button: MessageButton): Promise<void> {
    const { url, type, text } = button;
    const { lastReply } = this;
    this.lastReply = { text, time: performance.now() };
    // Two quick taps are one answer.
    if (lastReply.text === text && this.lastReply.time - lastReply.time < doubleClickMs) return;
    if (MessageButton.isWebApp(button))
      return this.openWebApp(url, text, (address) =>
        this.miniApps.openFromReplyKeyboard(this.vm.peerUserId ?? 0, text, address),
      );
    if (url) return this.open(url, text);
    const setter = this.vm.account.replyKeyboards.setterIn(this.vm.chatId);
    if (type !== "" && type !== "keyboardButtonTypeText") showToast("chatButtonUnsupported");
    else if (await maySend(this.vm, { kinds: ["text"], answered: setter }))
      this.vm.sendKeyboardButtonText(text, setter);
  }

  /** The mini app in the bot's menu. */
  openMenuApp(menu: BotMenuInfo | undefined): Promise<void> {
    const isLink = menu && normalizeTelegramLink(menu.address);
    return this.openFromButton(isLink ? menu.address : menu?.url, menu?.text);
  }

  private openFromButton(url: string | undefined, words = "", senderId = 0): Promise<void> {
    const { chatId, title, isBot, peerUserId = 0 } = this.vm;
    const bot = { botUserId: isBot ? peerUserId : senderId, chatId, title };
    return this.openWebApp(url, words, async (address) => {
      // A post may name the channel alone.
      if (bot.botUserId > 0) await this.miniApps.openFromButton(bot, address);
      else showToast("miniAppOpenFailed");
    });
  }

  /** Some addresses of mini apps lead into a chat. */
  private async openWebApp(
    url: string | undefined,
    words: string,
    open: (url: string) => Promise<void>,
  ): Promise<void> {
    if (!url) showToast("chatButtonUnsupported");
    else if (normalizeTelegramLink(url)) await this.links.open(this.navigator, url, { words });
    else await open(url);
  }

  private async open(url: string, words = ""): Promise<void> {
    if (normalizeTelegramLink(url) ?? externalAddress(url))
      await this.links.open(this.navigator, url, { words });
    else showToast("chatButtonUnsupported");
  }

  private ask(message: ChatMessage, button: MessageButton): Promise<void> {
    const isStillHere = this.navigator.markPlace();
    const { td } = this.vm.account;
    const questions = this.questionsSince(message, button);
    const question = questionOf(message, button);
    if (!questions.has(question)) {
      const answer = answerInTime(td, this.vm.answerCallbackButton(message.id, button));
      questions.set(question, answer);
      saidThen.set(answer, this.vm.message(message.id)?.text);
      const close = () => questions.get(question) === answer && questions.delete(question);
      answer.then(close, close);
    }
    return this.awaitAnswer(message, button, isStillHere)!;
  }

  /** Of a question that is still open: its user may have been elsewhere. Undefined when there is none. */
  awaitAnswer(
    message: ChatMessage,
    button: MessageButton,
    isStillHere = this.navigator.markPlace(),
  ): Promise<void> | undefined {
    const answer = this.questionsSince(message, button).get(questionOf(message, button));
    if (!answer) return undefined;
    const told = this.told.get(answer) ?? this.tell(answer, message, button, isStillHere);
    this.told.set(answer, told);
    return told;
  }

  /** A bot that took a button away has heard it, and may never answer: once the button is back, it asks anew. */
  private questionsSince(message: ChatMessage, pressed: MessageButton): Map<string, Promise<BotAnswer>> {
    const questions = openQuestions(this.vm.account.td);
    const shown = [pressed, ...message.buttonRows.flat()].map((button) => questionOf(message, button));
    for (const [question, answer] of questions)
      if (question.startsWith(placeOf(message)) && !shown.includes(question)) {
        saidThen.delete(answer);
        questions.delete(question);
      }
    return questions;
  }

  private async tell(
    awaited: Promise<BotAnswer>,
    { id, senderName, viaBotId }: ChatMessage,
    button: MessageButton,
    isStillHere: () => boolean,
  ): Promise<void> {
    try {
      const answer = await awaited;
      if (this.vm.isDisposed) return;
      if (answer.url) {
        if (isStillHere()) await this.open(answer.url, button.text);
      } else if (answer.text && answer.show_alert && isStillHere()) {
        const { people, td: owner } = this.vm.account;
        // Whoever sent the message isn't who speaks here.
        const title = (viaBotId ? people.nameOf(viaBotId) : senderName) || this.vm.title;
        void confirmDialog({ title, message: answer.text, showCancel: false, owner });
      } else if (answer.text) showToast(answer.text);
    } catch (error) {
      // The bot is slow, and not the connection.
      const failure = error instanceof TimeoutError ? new TdError(502, "BOT_RESPONSE_TIMEOUT") : error;
      const now = this.vm.message(id);
      const isAsBefore = now
        ? now.text === saidThen.get(awaited) && now.buttonRows.flat().some(({ data }) => data === button.data)
        : !this.vm.wasDeleted(id);
      const isAnswered = !isAsBefore && failure instanceof TdError && failure.code === 502;
      if (!this.vm.isDisposed && saidThen.has(awaited) && !isAnswered) showFailure(failure);
    }
  }
}

const placeOf = ({ chatId, id }: ChatMessage) => `${chatId} ${id} `;

const questionOf = (message: ChatMessage, button: MessageButton) =>
  `${placeOf(message)}${button.data} ${MessageButton.words(button)}`;
