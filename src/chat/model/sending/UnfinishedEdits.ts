import type { formattedText } from "../../../../protocol/generated/td.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { composedText } from "./composedText.ts";
import { formatted } from "./contents.ts";

interface StoredEdit {
  readonly messageId: number;
  readonly text: formattedText;
}

interface StoredEdits {
  /** In the order in which they were written. */
  readonly typed: readonly StoredEdit[];
}

const memory = new ChatMemory<StoredEdits>("unsentEdits");

/**
 * New texts for a chat's messages that the user hasn't finished, or that Telegram refused. They outlive the screen and
 * the program.
 */
export class UnfinishedEdits {
  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
  ) {}

  private get all(): readonly StoredEdit[] {
    return memory.get(this.td, this.chatId)?.typed ?? emptyList;
  }

  /** The last one at the end. */
  get messageIds(): readonly number[] {
    return this.all.map(({ messageId }) => messageId);
  }

  textFor(id: number): ComposedText | undefined {
    const text = this.all.find(({ messageId }) => messageId === id)?.text;
    return text && composedText({ text: text.text, entities: TDParse.textEntities(text) });
  }

  keep(id: number, text: ComposedText): void {
    this.replace(id, [{ messageId: id, text: formatted(text) as formattedText }]);
  }

  drop(id: number): void {
    this.replace(id, []);
  }

  private replace(id: number, next: readonly StoredEdit[]): void {
    const { all } = this;
    const others = all.filter(({ messageId }) => messageId !== id);
    if (others.length === all.length && next.length === 0) return;
    const typed = [...others, ...next];
    memory.set(this.td, this.chatId, typed.length > 0 ? { typed } : undefined);
  }
}
