import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { sameData } from "../../../base/sameData.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { type ComposedText, emptyText, type TextEntityInput } from "../records/TextEntityInput.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { composedText, draftOf, draftRequest, isFree, joined } from "./composedText.ts";
import { returnToDraft } from "./returnToDraft.ts";
import type { SendQueue } from "./SendQueue.ts";
import { strandDraft } from "./strandedDrafts.ts";

const saveDelay = 750;

interface Mention {
  /** "@" and the member's name. */
  readonly label: string;
  readonly userId: number;
}

/** The text in the input field, kept in Telegram so that it survives the screen and shows elsewhere. */
export class Drafts {
  private mentions: readonly Mention[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Until the chat has told its draft, nothing is written over it. */
  private isLoaded = false;
  /** The last screen of this chat hasn't handed over its draft yet. */
  private isBehind = false;
  /** What Telegram has; undefined while unknown. */
  private saved: ComposedText | undefined;
  /** TDLib repeats what it is told: until it has answered, what it reports is our own. */
  private writesUnderWay = 0;
  /** The real draft while a message is being edited. */
  private kept: ComposedText | undefined;
  /**
   * Texts that left the field but didn't arrive. They are saved behind the draft, so that they are still
   * there when the page isn't.
   */
  unsent: (isLeaving: boolean) => readonly ComposedText[] = () => [];

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly queue: SendQueue,
  ) {
    // A page that is hidden may be ended or slowed down before the timer runs.
    const save = () => this.saveBeforeLeaving();
    globalThis.addEventListener?.("pagehide", save);
    globalThis.document?.addEventListener("visibilitychange", save);
    state.resources.addCallback(() => {
      clearTimeout(this.timer);
      globalThis.removeEventListener?.("pagehide", save);
      globalThis.document?.removeEventListener("visibilitychange", save);
    });
  }

  /** The user changed the field. */
  set(text: string, entities: readonly TextEntityInput[]): void {
    this.state.draft = { text, entities };
    this.mentions = this.mentions.filter(({ label }) => text.includes(label));
    if (!this.kept) this.scheduleSave();
  }

  /** Changes the field from here, as the user would. */
  put(draft: ComposedText): void {
    this.show(draft);
    if (!this.kept) this.scheduleSave();
    this.state.notifyListeners();
  }

  insertMention(name: string, userId: number): void {
    const label = `@${name}`;
    if (this.mentions.some((mention) => mention.label === label && mention.userId === userId)) return;
    this.mentions = [...this.mentions, { label, userId }];
    const { text, entities } = this.state.draft;
    const gap = text === "" || text.endsWith(" ") ? "" : " ";
    this.put({ text: `${text}${gap}${label} `, entities });
  }

  /** The text with an entity for each inserted mention that is still in it. */
  withMentions({ text, entities }: ComposedText): ComposedText {
    const all = [...entities];
    for (const { label, userId } of this.mentions) {
      let at = text.indexOf(label);
      while (at >= 0 && !isFree(at, at + label.length, all)) at = text.indexOf(label, at + label.length);
      if (at < 0) continue;
      const type = { "@type": "textEntityTypeMentionName", user_id: userId } as const;
      all.push({ "@type": "textEntity", offset: at, length: label.length, type });
    }
    return { text, entities: all };
  }

  /** Empties the field for a message that is on its way; the queue clears Telegram's copy before it. */
  clear(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.mentions = [];
    this.show(emptyText);
  }

  /** What the user wrote as a new message, also while the field holds one being edited. */
  private get own(): ComposedText {
    return this.kept ?? this.withMentions(this.state.draft);
  }

  /** Brings Telegram's copy up to date. Belongs into the queue. */
  write(isLeaving = false): void {
    if (!this.isLoaded) return;
    const own = this.own;
    const draft = this.unsent(isLeaving).reduce(joined, own);
    const next = draft.text.trim() === "" ? emptyText : draft;
    if (this.saved && sameData(this.saved, next)) return;
    this.saved = next;
    this.writesUnderWay += 1;
    this.td
      .query(draftRequest(this.state.chatId, next))
      .catch((error) => {
        this.saved = undefined;
        const { meUserId, chatId } = this.state;
        if (error instanceof TdLostError && meUserId) strandDraft(meUserId, chatId, next);
      })
      .finally(() => {
        this.writesUnderWay -= 1;
      });
  }

  /** The screen is there: what comes back to the chat's draft belongs into its field. */
  open(): void {
    this.queue.drafts = this;
    this.isBehind = this.queue.isWaiting;
  }

  close(): void {
    if (this.queue.drafts === this) this.queue.drafts = undefined;
    const { own } = this;
    if (this.isLoaded || own.text.trim() === "") this.flush();
    else void returnToDraft(own, this.state.chatId, this.td, this.queue);
  }

  private flush(): void {
    if (this.timer === undefined) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    void this.queue.run(() => this.write());
  }

  /** Doesn't wait for its turn, which might never come. */
  private saveBeforeLeaving(): void {
    if (!this.isLoaded) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.write(true);
  }

  /** The draft that came with the chat. What the user wrote before it was there joins it. */
  load(draft: draftMessage | undefined): void {
    if (this.state.isDisposed) return;
    if (this.isBehind) {
      this.isBehind = false;
      const chat_id = this.state.chatId;
      void this.queue
        .ask(() => this.td.ask({ "@type": "getChat", chat_id }))
        .then((chat) => this.load(chat?.draft_message));
      return;
    }
    const written = this.own;
    this.isLoaded = true;
    this.saved = draftOf(draft);
    const isUntouched = written.text.trim() === "";
    const whole = isUntouched ? this.saved : joined(this.saved, written);
    if (this.kept) this.kept = whole;
    else this.show(whole);
    this.state.notifyListeners();
    if (!isUntouched) this.scheduleSave();
  }

  /** The draft changed on another device. */
  receive(draft: draftMessage | undefined): void {
    if (!this.isLoaded || this.timer !== undefined || this.writesUnderWay > 0) return;
    const next = draftOf(draft);
    if (this.saved && sameData(this.saved, next)) return;
    this.saved = next;
    this.mentions = [];
    if (this.kept) this.kept = next;
    else this.show(next);
    this.state.notifyListeners();
  }

  /** Loads a message into the field; the draft waits until the edit is over. */
  beginEdit(message: ChatMessage): void {
    this.flush();
    this.kept = this.own;
    this.mentions = [];
    const text = ChatMessage.editableComposerText(message);
    this.show(text === "" ? emptyText : composedText({ text, entities: message.sourceEntities }));
  }

  /** Keeps a text that can't go into the field: it holds a message being edited, or its screen is closed. */
  keepAside(text: ComposedText): void {
    if (this.state.isDisposed) void returnToDraft(text, this.state.chatId, this.td, this.queue);
    else if (this.kept) this.kept = joined(this.kept, text);
    else this.put(joined(this.state.draft, text));
  }

  endEdit(): void {
    if (!this.kept) return;
    const draft = this.kept;
    this.kept = undefined;
    this.show(draft);
  }

  /** The caller tells it at once: what is typed until the field has taken it over would be lost. */
  private show(draft: ComposedText): void {
    this.state.draft = draft;
    this.state.draftRevision += 1;
  }

  private scheduleSave(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), saveDelay);
  }
}
