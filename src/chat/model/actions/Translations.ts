import { AppStrings } from "../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../l10n/ExplainedError.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { FormattedText } from "../../../records/parse/text/FormattedText.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { translatedWords } from "../../translation/translatedWords.ts";
import { standsApart, translateFormatted } from "../../translation/translateFormatted.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { wholePost } from "./wholePost.ts";

/** It says the same in the user's language. */
export class NothingToTranslate extends ExplainedError {
  constructor() {
    super(AppStrings.t("translationUnchanged"));
  }
}

export class Translations {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  byTelegram(id: number, language: string): Promise<void> {
    return this.translate(id, language, true, async ({ text, textEntities: entities }) => {
      const reply = await this.td.query({
        "@type": "translateMessageText",
        chat_id: this.state.chatId,
        message_id: id,
        to_language_code: language,
      });
      // Telegram translates what was written, with the signs of its markdown.
      const translated = TDParse.shownText({ text: reply.text ?? "", entities: TDParse.textEntities(reply) });
      // Telegram keeps the formatting for Premium users alone. Others get back only what has signs, such as a table.
      const kept = new Set(translated.entities.map(({ type }) => type));
      const keepsAll = entities.filter(standsApart).every(({ type }) => kept.has(type));
      // Of long posts it knows no text.
      const isWhole = translated.text !== "" && keepsAll;
      return isWhole ? translated : translateFormatted({ text, entities }, this.translator(language));
    });
  }

  private translator(language: string): (text: string) => Promise<string> {
    return async (words) => {
      const text = { "@type": "formattedText", text: words, entities: [] } as const;
      const reply = await this.td.query({ "@type": "translateText", text, to_language_code: language });
      return reply.text ?? "";
    };
  }

  byOthers(
    id: number,
    language: string,
    translate: (text: string) => Promise<string>,
    showsLoading: boolean,
  ): Promise<void> {
    return this.translate(id, language, showsLoading, (message) =>
      translateFormatted(translatedWords(message), translate),
    );
  }

  private async translate(
    id: number,
    language: string,
    showsLoading: boolean,
    run: (message: ChatMessage) => Promise<FormattedText>,
  ): Promise<void> {
    const message = this.state.window.get(id);
    if (!message) return;
    if (showsLoading) this.change(id, { isTranslating: true });
    try {
      const whole = await wholePost(this.td, message);
      const { text, entities } = await run(whole);
      if (isSame(text, whole.text) || isSame(text, translatedWords(whole).text))
        throw new NothingToTranslate();
      const present = this.state.window.get(id);
      // Meanwhile the message may say something else.
      if (!present || !ChatMessage.saysTheSame(present, message)) return;
      this.change(id, {
        translationText: text,
        translationEntities: entities,
        translationLanguageCode: language,
        isTranslating: false,
      });
    } catch (error) {
      if (showsLoading) this.change(id, { isTranslating: false });
      throw error;
    }
  }

  private change(id: number, change: object): void {
    if (this.state.window.change(id, (message) => ({ ...message, ...change }))) this.state.notifyListeners();
  }
}

const isSame = (one: string, other: string) => one.replace(/\s+/g, "") === other.replace(/\s+/g, "");
