import type { formattedText, Message } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { composedText, endOf, isFree, startOf } from "./composedText.ts";
import { contents, formatted } from "./contents.ts";
import { foundEntities } from "./foundEntities.ts";
import { SendQueue } from "./SendQueue.ts";

/** The new text of a message that is on its way to Telegram. */
interface SentEdit {
  readonly text: ComposedText;
  readonly isCaption: boolean;
}

/** How an edit ended. */
interface EditOutcome {
  readonly messageId: number;
  /** The message as Telegram has it; absent while the edit is on its way, or when it can't be told. */
  readonly message?: Message;
  readonly isRefused?: boolean;
}

/** In the order in which they were written. */
interface StoredEdits {
  readonly typed: readonly StoredEdit[];
  readonly sent: readonly (StoredEdit & { readonly isCaption: boolean })[];
}

interface StoredEdit {
  readonly messageId: number;
  readonly text: formattedText;
}

export const editMemory = new ChatMemory<StoredEdits>("unsentEdits");

/**
 * New texts for a chat's messages that Telegram doesn't have yet: those still being typed, and those on their way.
 * They outlive the screen, the page and Telegram's library.
 */
export class UnsentEdits {
  static readonly of = perAccount((td: TdAccount, chatId: number) => new UnsentEdits(td, chatId));

  /** Something was sent, or has its answer. */
  readonly changes = new Broadcast<EditOutcome>();
  private readonly typed = new Map<number, ComposedText>();
  private readonly sent = new Map<number, SentEdit>();
  private readonly asked = new WeakSet<SentEdit>();

  /** Takes over what an earlier page left. */
  private constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
  ) {
    const stored = editMemory.get(td, chatId);
    for (const { messageId, text } of stored?.typed ?? []) this.typed.set(messageId, read(text));
    for (const { messageId, text, isCaption } of stored?.sent ?? [])
      this.sent.set(messageId, { text: read(text), isCaption });
  }

  /** Sends what was on its way when Telegram's library ended. */
  resume(): void {
    // Whoever waits for the answer is gone; a refused text waits for the user.
    for (const [messageId, edit] of this.sent)
      if (!this.asked.has(edit)) this.deliver(messageId, edit).catch(() => {});
  }

  /** The messages that the user didn't finish, the last one at the end. */
  get unfinished(): readonly number[] {
    return [...this.typed.keys()];
  }

  typedFor(messageId: number): ComposedText | undefined {
    return this.typed.get(messageId);
  }

  sentFor(messageId: number): ComposedText | undefined {
    return this.sent.get(messageId)?.text;
  }

  keep(messageId: number, text: ComposedText): void {
    this.typed.delete(messageId);
    this.typed.set(messageId, text);
    this.save();
  }

  drop(messageId: number): void {
    if (this.typed.delete(messageId)) this.save();
  }

  /** Fails when Telegram refuses; the text is then one that the user didn't finish. */
  send(messageId: number, text: ComposedText, isCaption: boolean): Promise<void> {
    const edit = { text, isCaption };
    this.typed.delete(messageId);
    this.sent.set(messageId, edit);
    this.save();
    this.changes.add({ messageId });
    return this.deliver(messageId, edit);
  }

  private async deliver(messageId: number, edit: SentEdit): Promise<void> {
    this.asked.add(edit);
    try {
      const message = await this.request(messageId, edit);
      this.finish(messageId, edit, { messageId, message });
    } catch (error) {
      // It goes again with the next library.
      if (error instanceof TdLostError) throw error;
      const message = await this.td.ask({
        "@type": "getMessage",
        chat_id: this.chatId,
        message_id: messageId,
      });
      this.finish(messageId, edit, { messageId, message, isRefused: true });
      throw error;
    }
  }

  /** A newer text for the same message counts alone. */
  private finish(messageId: number, edit: SentEdit, outcome: EditOutcome): void {
    if (this.sent.get(messageId) !== edit) return;
    this.sent.delete(messageId);
    if (outcome.isRefused && !this.typed.has(messageId)) this.typed.set(messageId, edit.text);
    this.save();
    this.changes.add(outcome);
  }

  private request(messageId: number, { text, isCaption }: SentEdit): Promise<Message> {
    const message = { chat_id: this.chatId, message_id: messageId };
    let whole = text;
    return SendQueue.of(this.td, this.chatId).ask(
      () =>
        isCaption
          ? this.td.query({ "@type": "editMessageCaption", ...message, caption: formatted(whole) })
          : this.td.query({
              "@type": "editMessageText",
              ...message,
              input_message_content: contents.text(whole),
            }),
      async () => {
        whole = await this.withFound(text);
      },
    );
  }

  private async withFound({ text, entities }: ComposedText): Promise<ComposedText> {
    const all = [...entities];
    for (const entity of text === "" ? [] : await foundEntities(this.td, text)) {
      if (entity.length && isFree(startOf(entity), endOf(entity), all)) all.push(entity);
    }
    return { text, entities: all };
  }

  private save(): void {
    const stored = {
      typed: [...this.typed].map(([messageId, text]) => ({ messageId, text: formatted(text) })),
      sent: [...this.sent].map(([messageId, { text, isCaption }]) => ({
        messageId,
        text: formatted(text),
        isCaption,
      })),
    } as unknown as StoredEdits;
    const isEmpty = stored.typed.length + stored.sent.length === 0;
    editMemory.set(this.td, this.chatId, isEmpty ? undefined : stored);
  }
}

function read(text: formattedText): ComposedText {
  return composedText({ text: text.text, entities: TDParse.textEntities(text) });
}
