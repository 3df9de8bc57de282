import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { sameData } from "../../../base/sameData.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import { editableText, joined } from "../sending/composedText.ts";
import { DraftKeeper, type WritingOwner } from "./DraftKeeper.ts";
import type { EditBeginning, KeptAnswer } from "./FormContents.ts";
import { Turns } from "./Turns.ts";
import { UnfinishedEdits } from "./UnfinishedEdits.ts";
import { type UnfinishedForm, unfinishedForm } from "./UnfinishedForm.ts";

interface Answer {
  readonly target: ChatMessage;
  /** Whose name was put into the text with it. */
  readonly mentionedId?: number;
}

/** What the user had before them as they began to change a message: others may change it meanwhile. */
export interface EditBasis {
  readonly target: ChatMessage;
  readonly begun: EditBeginning;
}

interface Edit extends EditBasis {
  readonly text: ComposedText;
  /** The text as it was last kept, or loaded. */
  readonly kept?: ComposedText;
}

const pauseMs = 750;

/**
 * What somebody is writing in a chat or a topic: there is one for each, whichever fields and sheets show it. It stays in
 * step with Telegram's draft, and outlives the screen and the program.
 */
export class Writing extends ChangeNotifier {
  static readonly of = perAccount((account: WritingOwner, chatId: number, topicId?: number) => {
    const writing = new Writing(account, chatId, topicId);
    writing.begin();
    return writing;
  });

  /** New texts for messages of the chat that the user put aside. */
  readonly edits: UnfinishedEdits;
  private readonly turns = new Turns();
  /** Also while another message is being edited. */
  private readonly next: DraftKeeper;
  private edit: Edit | undefined;
  private answer: Answer | undefined;
  /** The user wrote something since the conversation was opened. */
  isTouched = false;
  /** In the text is what was to change a message that is gone. Whoever sends it may not know that it is a new one now. */
  isAboutDeleted = false;
  private pause: ReturnType<typeof setTimeout> | undefined;
  private keeping: ReturnType<typeof setTimeout> | undefined;
  /** Where the conversation goes on since it ended here. */
  private successor: Writing | undefined;

  constructor(
    private readonly account: WritingOwner,
    readonly chatId: number,
    readonly topicId?: number,
  ) {
    super();
    this.edits = new UnfinishedEdits(account.td, chatId);
    this.next = new DraftKeeper(account, { chatId, topicId }, this.turns);
    this.next.addListener(() => this.notifyListeners());
  }

  private begin(): void {
    const { td } = this.account;
    this.next.begin();
    // A page that is hidden may be ended or slowed down before the timer runs.
    const save = () => this.save();
    globalThis.addEventListener?.("pagehide", save);
    globalThis.document?.addEventListener("visibilitychange", save);
    td.resources.addCallback(() => {
      this.stopTimers();
      globalThis.removeEventListener?.("pagehide", save);
      globalThis.document?.removeEventListener("visibilitychange", save);
    });
  }

  /** A screen shows the conversation. */
  open(): void {
    this.isTouched = false;
    void this.load();
  }

  get whenKnown(): Promise<void> {
    return this.next.whenKnown;
  }

  /** Asks for Telegram's draft. */
  load(): Promise<void> {
    return this.next.load();
  }

  // The text

  /** The next message. */
  get message(): ComposedText {
    return this.next.text;
  }

  set message(text: ComposedText) {
    if (text === this.next.text) return;
    // Nothing is left of it. Another device may have sent it.
    if ([this.next.text, text].some((one) => one.text.trim() === "")) this.isAboutDeleted = false;
    this.next.text = text;
    this.next.isBeingTyped = true;
    this.change();
  }

  /** What an input field holds: the next message, or the new text of one that is being edited. */
  get text(): ComposedText {
    return this.edit?.text ?? this.next.text;
  }

  set text(text: ComposedText) {
    if (!this.edit) this.message = text;
    else if (text !== this.edit.text) {
      this.edit = { ...this.edit, text };
      this.change();
    }
  }

  /** Changes the text from elsewhere than the field. */
  rewrite(change: (text: ComposedText) => ComposedText): void {
    this.turns.take(() => {
      this.text = change(this.text);
    });
  }

  private change(): void {
    this.isTouched = true;
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.save(), pauseMs);
    // Who types without a pause may lose the program, too.
    this.keeping ??= setTimeout(() => {
      this.keeping = undefined;
      this.keepEdit();
      this.next.keep();
    }, pauseMs);
    this.notifyListeners();
  }

  /** The message is on its way. */
  clear(): void {
    this.next.text = emptyText;
    this.isAboutDeleted = false;
    this.save();
    this.notifyListeners();
  }

  /** Puts a text behind the next message. */
  add(text: ComposedText): void {
    if (this.successor) {
      this.successor.add(text);
      return;
    }
    this.turns.take(() => {
      this.next.text = joined(this.next.text, text);
      this.save();
      this.notifyListeners();
    });
    this.next.loadOnce();
  }

  /** As `add`, for a text that stays safe where it is until its turn: `take` fetches it from there. */
  takeOver(take: () => ComposedText | undefined): void {
    this.turns.take(() => {
      if (this.successor) this.successor.takeOver(take);
      else {
        const text = take();
        if (text) this.add(text);
      }
    });
  }

  /** The conversation goes on elsewhere, and so does what was written for it. */
  leadTo(successor: Writing): void {
    if (successor === this) return;
    this.endEdit(false);
    // The messages stay behind, and can't be changed any more.
    this.releaseEdits(this.edits.idsIn(this.topicId));
    this.successor = successor;
    const { text } = this.next;
    this.forget();
    if (text.text.trim() !== "") successor.add(text);
  }

  /** Nobody will ever ask for the text here. */
  forget(): void {
    this.stopTimers();
    this.next.forget();
    this.setAnswered(undefined);
    this.notifyListeners();
  }

  /** A sheet or an input method is at work on the text: what comes from elsewhere waits for the returned function. */
  hold(): () => void {
    return this.turns.hold();
  }

  get isHeld(): boolean {
    return this.turns.isHeld;
  }

  // The message being answered

  get answered(): ChatMessage | undefined {
    return this.answer?.target;
  }

  get mentionedId(): number | undefined {
    return this.answer?.mentionedId;
  }

  /** The next message answers this one, or none. */
  setAnswered(target: ChatMessage | undefined, mentionedId?: number): void {
    // One that is still being loaded goes, too.
    this.keptAnswer.keep(target && { messageId: target.id, mentionedId });
    if (target === this.answered) return;
    this.answer = target && { target, mentionedId };
    this.notifyListeners();
  }

  /** What is being answered outlives the program. */
  get keptAnswer(): UnfinishedForm<KeptAnswer> {
    return unfinishedForm(this.account.td, "answer", this);
  }

  // The message being edited

  get edited(): ChatMessage | undefined {
    return this.edit?.target;
  }

  get editBasis(): EditBasis | undefined {
    return this.edit;
  }

  /** Loads a message, as the user left it. */
  beginEdit(target: ChatMessage): void {
    this.save();
    const text = this.edits.textFor(target.id) ?? editableText(target);
    this.edit = { ...this.basisOf(target), text, kept: text };
    this.notifyListeners();
  }

  /** Who goes on with an edit may not know what others have made of the message since. */
  basisOf(target: ChatMessage): EditBasis {
    return { target, begun: this.edits.beginningOf(target.id) ?? this.beginningOf(target) };
  }

  private beginningOf(target: ChatMessage): EditBeginning {
    return { text: editableText(target).text, time: this.account.td.clock.now };
  }

  /** Who hasn't changed anything goes on with what others have made of the message meanwhile. */
  renewEdit(target: ChatMessage): void {
    this.turns.take(() => {
      const { edit } = this;
      if (edit?.target.id !== target.id || !sameData(edit.text, editableText(edit.target))) return;
      const text = editableText(target);
      this.edit = { target, begun: this.beginningOf(target), text, kept: text };
      this.notifyListeners();
    });
  }

  /** What was changed in the message waits, unless the user is done with it. */
  endEdit(isDone: boolean): void {
    if (!this.edit) return;
    if (isDone) this.edits.drop(this.edit.target.id);
    else this.keepEdit();
    this.edit = undefined;
    this.notifyListeners();
  }

  /** A message has another id, or is another one by now. */
  follow(oldId: number, message: ChatMessage): void {
    if (this.answered?.id === oldId) this.setAnswered(message, this.mentionedId);
    if (this.edit?.target.id !== oldId) return;
    this.edits.drop(oldId);
    this.edit = { target: message, begun: this.edit.begun, text: this.edit.text };
    this.keepEdit();
  }

  /** What was to be the new text of messages that are gone still belongs to the user. */
  releaseEdits(messageIds: readonly number[]): void {
    this.turns.take(() => {
      for (const id of messageIds) {
        const isHere = this.edited?.id === id;
        if (isHere) this.endEdit(false);
        const text = this.edits.textFor(id);
        if (!text) continue;
        this.isAboutDeleted ||= isHere && text.text.trim() !== "";
        (isHere ? this : this.placeOf(id)).takeEdit(id, text);
      }
    });
  }

  /** Where a message belongs whose edit the user left; they may have left it among all topics. */
  private placeOf(messageId: number): Writing {
    const { account, chatId } = this;
    const place = Writing.of(account, chatId, this.edits.topicOf(messageId));
    for (const one of [place, Writing.of(account, chatId)])
      if (one.edited?.id === messageId) one.endEdit(false);
    return place;
  }

  private takeEdit(messageId: number, text: ComposedText): void {
    this.edits.drop(messageId);
    if (text.text.trim() !== "") this.add(text);
  }

  private keepEdit(): void {
    // Who hasn't changed anything leaves what is there: Telegram may have refused an earlier text meanwhile.
    if (!this.edit || this.edit.text === this.edit.kept) return;
    const { target, text, begun } = this.edit;
    this.edit = { ...this.edit, kept: text };
    if (sameData(text, editableText(target))) this.edits.drop(target.id);
    else this.edits.keep(target, text, begun);
  }

  /** Nothing of what is written here is only on screen any more. */
  save(): void {
    this.stopTimers();
    this.keepEdit();
    this.next.share();
  }

  private stopTimers(): void {
    this.next.isBeingTyped = false;
    clearTimeout(this.pause);
    clearTimeout(this.keeping);
    this.keeping = undefined;
  }
}
