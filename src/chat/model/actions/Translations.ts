import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ConversationState } from "../state/ConversationState.ts";

interface Translation {
  readonly text: string;
  readonly entities: readonly MessageTextEntity[];
}

export class Translations {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  byTelegram(id: number, language: string): Promise<void> {
    return this.translate(id, language, true, async () => {
      const reply = await this.td.query({
        "@type": "translateMessageText",
        chat_id: this.state.chatId,
        message_id: id,
        to_language_code: language,
      });
      return { text: TdJson.str(reply, "text") ?? "", entities: TDParse.textEntities(reply) };
    });
  }

  byOthers(
    id: number,
    language: string,
    translate: () => Promise<string>,
    showsLoading: boolean,
  ): Promise<void> {
    return this.translate(id, language, showsLoading, async () => ({
      text: await translate(),
      entities: [],
    }));
  }

  private async translate(
    id: number,
    language: string,
    showsLoading: boolean,
    run: () => Promise<Translation>,
  ): Promise<void> {
    const source = this.state.window.get(id)?.text;
    if (showsLoading) this.change(id, { isTranslating: true });
    try {
      const { text, entities } = await run();
      // Meanwhile the message may say something else.
      if (this.state.window.get(id)?.text !== source) return;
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
