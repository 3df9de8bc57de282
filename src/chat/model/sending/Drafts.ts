import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { sameData } from "../../../base/sameData.ts";
import type { TopicList } from "../../../channels/topics/TopicList.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { type ComposedText, emptyText, type TextEntityInput } from "../records/TextEntityInput.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { draftOf, draftRequest, editableText, endOf, joined, startOf, without } from "./composedText.ts";
import type { DraftReturns } from "./DraftReturns.ts";
import { returnToDraft } from "./returnToDraft.ts";
import { releaseDraft, strandDraft, strandText, withStranded } from "./strandedDrafts.ts";
import type { UnfinishedEdits } from "./UnfinishedEdits.ts";

const saveDelay = 750;

/** The text in the input field, kept in Telegram so that it survives the screen and shows elsewhere. */
export class Drafts {
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Until the chat has told its draft, nothing is written over it. */
  private isLoaded = false;
  private readonly loaded = new Deferred<void>();
  /** The last screen of this chat hasn't handed over its draft yet. */
  private isBehind = false;
  /** What Telegram has or was told; undefined while unknown. */
  private saved: ComposedText | undefined;
  /** What it had for certain. */
  private confirmed = "";
  /** TDLib repeats what it is told: until it has answered, what it reports is our own. */
  private writesUnderWay = 0;
  /** The real draft while a message is being edited. */
  private kept: ComposedText | undefined;
  /** The user wrote something since the chat was opened. */
  isTouched = false;
  /** The message whose new text was saved last. */
  private keptEditId: number | undefined;
  private isStranded = false;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly returns: DraftReturns,
    private readonly edits: UnfinishedEdits,
    private readonly topics: TopicList | undefined,
  ) {
    // A page that is hidden may be ended or slowed down before the timer runs.
    const save = () => this.saveNow();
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
    this.isTouched = true;
    this.scheduleSave();
  }

  /** Changes the field from here, as the user would. */
  put(draft: ComposedText): void {
    this.show(draft);
    // Whoever had it until now forgets it.
    this.saveNow();
    this.state.notifyListeners();
  }

  /** Adds the name with its user; false when it is there already. */
  insertMention(name: string, user_id: number): boolean {
    const { text, entities } = this.state.draft;
    const label = `@${name}`;
    const isThere = entities.some(
      (one) =>
        one.type?.["@type"] === "textEntityTypeMentionName" &&
        one.type.user_id === user_id &&
        text.slice(startOf(one), endOf(one)) === label,
    );
    if (isThere) return false;
    const start = text === "" || text.endsWith(" ") ? text : `${text} `;
    const mention: TextEntityInput = {
      "@type": "textEntity",
      offset: start.length,
      length: label.length,
      type: { "@type": "textEntityTypeMentionName", user_id },
    };
    this.put({ text: `${start}${label} `, entities: [...entities, mention] });
    return true;
  }

  /** Takes a user's name out again, with the blank after it. */
  removeMention(userId: number): void {
    const { draft } = this.state;
    const mention = draft.entities.find(
      ({ type }) => type?.["@type"] === "textEntityTypeMentionName" && type.user_id === userId,
    );
    if (!mention) return;
    const end = endOf(mention);
    this.put(without(draft, startOf(mention), draft.text[end] === " " ? end + 1 : end));
  }

  /** Empties the field for a message that is on its way. */
  clear(): void {
    this.show(emptyText);
    this.saveNow();
  }

  /** What the user wrote as a new message, also while the field holds one being edited. */
  private get own(): ComposedText {
    return this.kept ?? this.state.draft;
  }

  /** Brings Telegram's copy up to date. The program keeps its own until Telegram's library has answered. */
  private write(): void {
    if (!this.isLoaded) return;
    const { own } = this;
    const next = own.text.trim() === "" ? emptyText : own;
    if (this.saved && sameData(this.saved, next)) return;
    this.saved = next;
    this.writesUnderWay += 1;
    const { chatId, topicId } = this.state;
    const request = draftRequest(chatId, next, topicId);
    strandDraft(this.td, chatId, next, this.confirmed, topicId);
    if (topicId !== undefined)
      this.topics?.keepDraft(topicId, request.draft_message as draftMessage | undefined);
    this.td
      .query(request)
      .then(
        () => {
          this.confirmed = next.text;
          if (this.writesUnderWay === 1) releaseDraft(this.td, chatId, topicId);
        },
        () => {
          this.saved = undefined;
        },
      )
      .finally(() => {
        this.writesUnderWay -= 1;
      });
  }

  /** The screen is there: what comes back to the chat's draft belongs into its field. */
  open(): void {
    this.returns.fields.set(this.state.topicId, this);
    this.isBehind = this.returns.underWay !== undefined;
  }

  close(): void {
    const { fields } = this.returns;
    const { topicId } = this.state;
    if (fields.get(topicId) === this) fields.delete(topicId);
    const { own } = this;
    this.keepEdit();
    if (this.isLoaded || own.text.trim() === "") this.flush();
    else this.returnToChat(own);
  }

  /** Without a screen, a text can only wait in the chat's draft. */
  private returnToChat(text: ComposedText): void {
    const { chatId, topicId } = this.state;
    this.strand(emptyText);
    void returnToDraft(text, chatId, this.td, topicId);
  }

  /** Until the chat has told its draft, the browser keeps what belongs behind it. */
  private strand(text: ComposedText): void {
    if (text.text === "" && !this.isStranded) return;
    this.isStranded = text.text !== "";
    strandText(this.td, this.state.chatId, text, this.state.topicId);
  }

  private flush(): void {
    if (this.timer === undefined) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.keepEdit();
    this.write();
  }

  /** Doesn't wait for its turn, which might never come. */
  private saveNow(): void {
    this.keepEdit();
    if (!this.isLoaded) {
      this.strand(this.own);
      return;
    }
    clearTimeout(this.timer);
    this.timer = undefined;
    this.write();
  }

  /** The chat has told its draft. */
  get whenLoaded(): Promise<void> {
    return this.loaded.promise;
  }

  /** The draft that came with the chat. What the user wrote before it was there joins it. */
  load(draft: draftMessage | undefined): void {
    if (this.state.isDisposed) return;
    if (this.isBehind) {
      this.isBehind = false;
      void this.loadReturned();
      return;
    }
    const written = this.own;
    this.isLoaded = true;
    this.strand(emptyText);
    this.saved = draftOf(draft);
    this.confirmed = this.saved.text;
    const present = withStranded(this.td, this.state.chatId, this.saved, this.state.topicId);
    const whole = written.text.trim() === "" ? present : joined(present, written);
    if (this.kept) this.kept = whole;
    else this.show(whole);
    this.state.notifyListeners();
    this.loaded.resolve();
    if (!sameData(whole, this.saved)) this.scheduleSave();
  }

  private async loadReturned(): Promise<void> {
    const { chatId: chat_id, topicId } = this.state;
    await this.returns.underWay;
    if (topicId !== undefined) this.load(this.topics?.find(topicId)?.draft);
    else this.load((await this.td.ask({ "@type": "getChat", chat_id }))?.draft_message);
  }

  /** The draft changed on another device. */
  receive(draft: draftMessage | undefined): void {
    if (!this.isLoaded || this.timer !== undefined || this.writesUnderWay > 0) return;
    const next = draftOf(draft);
    if (this.saved && sameData(this.saved, next)) return;
    this.saved = next;
    this.confirmed = next.text;
    if (this.kept) this.kept = next;
    else this.show(next);
    this.state.notifyListeners();
  }

  /** Loads a message into the field, as the user left it; the draft waits until the edit is over. */
  beginEdit(message: ChatMessage): void {
    this.flush();
    this.kept = this.own;
    this.keptEditId = undefined;
    this.state.editTarget = message;
    this.show(this.edits.textFor(message.id) ?? editableText(message));
  }

  /** The draft is back in the field. What was changed in the message waits, unless the user is done with it. */
  endEdit(isDone: boolean): void {
    if (!this.kept) return;
    if (isDone) this.dropEdit();
    else this.keepEdit();
    const draft = this.kept;
    this.kept = undefined;
    this.state.editTarget = undefined;
    this.show(draft);
  }

  /** What is being typed for a message outlives the screen and the page. */
  private keepEdit(): void {
    const { editing, draft } = this.state;
    if (!this.kept || !editing) return;
    this.dropEdit();
    if (sameData(draft, editableText(editing))) return;
    this.edits.keep(editing.id, draft);
    this.keptEditId = editing.id;
  }

  /** A message that was still being sent may have had another id. */
  private dropEdit(): void {
    for (const id of [this.keptEditId, this.state.editTarget?.id]) if (id !== undefined) this.edits.drop(id);
    this.keptEditId = undefined;
  }

  /** Messages are gone: what was to be their new text still belongs to the user. */
  releaseEdits(messageIds: readonly number[]): void {
    for (const id of messageIds) {
      const text = this.edits.textFor(id);
      if (!text) continue;
      this.edits.drop(id);
      if (text.text.trim() !== "") this.keepAside(text);
    }
  }

  /** Keeps a text that can't go into the field: it holds a message being edited, or its screen is closed. */
  keepAside(text: ComposedText): void {
    if (this.state.isDisposed) this.returnToChat(text);
    else if (this.kept) {
      this.kept = joined(this.kept, text);
      this.saveNow();
    } else this.put(joined(this.state.draft, text));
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
