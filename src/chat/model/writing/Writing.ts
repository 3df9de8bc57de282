import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { sameData } from "../../../base/sameData.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, editableText, joined, trimmed, without } from "../sending/composedText.ts";
import type { KeptAnswer, KeptMessage } from "./FormContents.ts";
import { hidesDraft } from "./hidesDraft.ts";
import { UnfinishedEdits } from "./UnfinishedEdits.ts";
import { type UnfinishedForm, unfinishedForm } from "./UnfinishedForm.ts";

export type WritingOwner = Pick<Account, "people" | "td" | "topics">;

interface Answer {
  readonly target: ChatMessage;
  /** Whose name was put into the text with it. */
  readonly mentionedId?: number;
}

const saveDelay = 750;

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
  /** The next message, also while another one is being edited. */
  private draft = emptyText;
  private edit: { readonly target: ChatMessage; readonly text: ComposedText } | undefined;
  private answer: Answer | undefined;
  /** The user wrote something since the conversation was opened. */
  isTouched = false;
  /** What Telegram has or was told; undefined when it refused. */
  private told: ComposedText | undefined = emptyText;
  /** What it had for certain, and what it was told since. */
  private earlier: readonly string[] = [""];
  private readonly known = new Deferred<void>();
  private isKnown = false;
  /** TDLib repeats what it is told: until it has answered, what it reports is our own. */
  private requests = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private holders = 0;
  private waiting: (() => void)[] = [];
  /** Where the conversation goes on since it ended here. */
  private successor: Writing | undefined;

  constructor(
    private readonly account: WritingOwner,
    readonly chatId: number,
    readonly topicId?: number,
  ) {
    super();
    this.edits = new UnfinishedEdits(account.td, chatId);
  }

  private begin(): void {
    const { account, chatId, topicId } = this;
    const { td } = account;
    const { content: kept } = this.kept;
    if (kept) {
      this.draft = kept.text;
      this.earlier = [...kept.earlier, kept.text.text];
      this.told = kept.isTold ? kept.text : undefined;
    }
    td.resources.add(
      td.updates.listen((update) => {
        const type = update["@type"];
        if (type !== "updateChatDraftMessage" && type !== "updateForumTopic") return;
        const itsTopic = type === "updateForumTopic" ? update.forum_topic_id : undefined;
        if (update.chat_id !== chatId || itsTopic !== topicId) return;
        // TDLib may only hide it.
        const isDoubtful = !update.draft_message && topicId === undefined && this.draft.text !== "";
        if (isDoubtful) void this.load();
        else this.receive(update.draft_message);
      }),
    );
    if (topicId !== undefined) {
      const topics = account.topics.of(chatId);
      const leave = () => {
        if (!this.successor && topics.wasDeleted(topicId)) this.leadTo(Writing.of(account, chatId));
      };
      td.resources.add(topics.addListener(leave));
    }
    // A page that is hidden may be ended or slowed down before the timer runs.
    const save = () => this.save();
    globalThis.addEventListener?.("pagehide", save);
    globalThis.document?.addEventListener("visibilitychange", save);
    td.resources.addCallback(() => {
      clearTimeout(this.timer);
      globalThis.removeEventListener?.("pagehide", save);
      globalThis.document?.removeEventListener("visibilitychange", save);
    });
  }

  /** A screen shows the conversation. */
  open(): void {
    this.isTouched = false;
    void this.load();
  }

  /** Telegram's draft is in it. */
  get whenKnown(): Promise<void> {
    return this.known.promise;
  }

  /** Asks for Telegram's draft. Without a network, that of a topic may never come. */
  async load(): Promise<void> {
    const { chatId, topicId } = this;
    const { td, topics, people } = this.account;
    if (topicId === undefined) {
      const chat = await td.ask({ "@type": "getChat", chat_id: chatId });
      if (chat?.draft_message || (chat && !hidesDraft(chat, people))) this.receive(chat.draft_message);
      else if (chat && !this.isKnown) this.inTurn(() => this.know());
    } else if (await topics.of(chatId).whenKnown(topicId)) {
      this.receive(topics.of(chatId).find(topicId)?.draft);
    }
  }

  // The text

  /** The next message. */
  get message(): ComposedText {
    return this.draft;
  }

  set message(text: ComposedText) {
    if (text === this.draft) return;
    this.draft = text;
    this.change();
  }

  /** What an input field holds: the next message, or the new text of one that is being edited. */
  get text(): ComposedText {
    return this.edit?.text ?? this.draft;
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
    this.inTurn(() => {
      this.text = change(this.text);
    });
  }

  private change(): void {
    this.isTouched = true;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.save(), saveDelay);
    this.notifyListeners();
  }

  /** The message is on its way. */
  clear(): void {
    this.draft = emptyText;
    this.save();
    this.notifyListeners();
  }

  /** Puts a text behind the next message. */
  add(text: ComposedText): void {
    if (this.successor) {
      this.successor.add(text);
      return;
    }
    this.inTurn(() => {
      this.draft = joined(this.draft, text);
      this.save();
      this.notifyListeners();
    });
    if (!this.isKnown) void this.load();
  }

  /** The conversation goes on elsewhere, and so does what was written for it. */
  leadTo(successor: Writing): void {
    if (successor === this) return;
    this.endEdit(false);
    // The messages stay behind, and can't be changed any more.
    this.releaseEdits(this.edits.idsIn(this.topicId));
    this.successor = successor;
    const { draft } = this;
    this.forget();
    if (draft.text.trim() !== "") successor.add(draft);
  }

  /** Nobody will ever ask for the text here. */
  forget(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.draft = emptyText;
    this.told = emptyText;
    this.earlier = [""];
    this.kept.keep(undefined);
    this.setAnswered(undefined);
    this.notifyListeners();
  }

  /** A sheet or an input method is at work on the text: what comes from elsewhere waits for the returned function. */
  hold(): () => void {
    this.holders += 1;
    return () => {
      this.holders -= 1;
      if (this.holders === 0) for (const change of this.waiting.splice(0)) change();
    };
  }

  get isHeld(): boolean {
    return this.holders > 0;
  }

  private inTurn(change: () => void): void {
    if (this.isHeld) this.waiting.push(change);
    else change();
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

  /** Loads a message, as the user left it. */
  beginEdit(target: ChatMessage): void {
    this.save();
    this.edit = { target, text: this.edits.textFor(target.id) ?? editableText(target) };
    this.notifyListeners();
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
    this.edit = { ...this.edit, target: message };
    this.keepEdit();
  }

  /** What was to be the new text of messages that are gone still belongs to the user. */
  releaseEdits(messageIds: readonly number[]): void {
    this.inTurn(() => {
      for (const id of messageIds) {
        const isHere = this.edited?.id === id;
        if (isHere) this.endEdit(false);
        const text = this.edits.textFor(id);
        if (text) (isHere ? this : this.placeOf(id)).takeEdit(id, text);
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
    if (!this.edit) return;
    const { target, text } = this.edit;
    if (sameData(text, editableText(target))) this.edits.drop(target.id);
    else this.edits.keep(target, text);
  }

  // Telegram's draft

  private get kept(): UnfinishedForm<KeptMessage> {
    return unfinishedForm(this.account.td, "message", this);
  }

  /**
   * Keeps everything on the disk, also what Telegram has: TDLib doesn't tell of every draft, and of some it stops to tell.
   */
  save(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.keepEdit();
    const { topicId } = this;
    const { td, topics } = this.account;
    const next = this.draft.text.trim() === "" ? emptyText : this.draft;
    if (this.told && sameData(this.told, next)) {
      if (this.requests === 0) this.keepTold(next);
      return;
    }
    this.kept.keep({ text: next, earlier: this.earlier });
    // Nothing is written over a draft that isn't in it yet.
    if (!this.isKnown || this.waiting.length > 0) return;
    const request = draftRequest(this.chatId, next, this.topicId);
    const draft = request.draft_message as draftMessage | undefined;
    this.told = next;
    // Where the user can't write, it is refused each time.
    this.earlier = [...new Set([...this.earlier, next.text])];
    this.requests += 1;
    td.query(request)
      .then(async () => {
        if (topicId === undefined) return;
        topics.of(this.chatId).keepDraft(topicId, draft);
        await this.confirm(topicId, next);
      })
      .then(
        () => {
          if (this.told !== next) return;
          this.earlier = [next.text];
          this.keepTold(next);
        },
        () => {
          if (this.told === next) this.told = undefined;
        },
      )
      .finally(() => {
        this.requests -= 1;
      });
  }

  private keepTold(text: ComposedText): void {
    this.kept.keep(text.text === "" ? undefined : { text, earlier: [], isTold: true });
  }

  /** TDLib answers before Telegram has a topic's draft, and forgets it when it ends. Fails when Telegram has another. */
  private async confirm(topicId: number, { text }: ComposedText): Promise<void> {
    const topic = { chat_id: this.chatId, forum_topic_id: topicId };
    const { draft_message } = await this.account.td.query({ "@type": "getForumTopic", ...topic });
    if (draftOf(draft_message).text.trim() !== text.trim()) throw new Error("Telegram has another draft");
  }

  /** Telegram says what it has, or what another device wrote. While something is on its way there, that counts. */
  private receive(draft: draftMessage | undefined): void {
    if (this.isKnown && (this.timer !== undefined || this.requests > 0)) return;
    this.inTurn(() => {
      const next = draftOf(draft);
      const isChanged = !this.told || !sameData(this.told, this.draft);
      const before = this.draft;
      if (isChanged) this.draft = merged(next, this.draft, this.earlier);
      else if (!sameData(next, this.draft)) this.draft = next;
      this.told = next;
      this.earlier = [next.text];
      this.know();
      if (this.draft !== before) this.notifyListeners();
    });
  }

  private know(): void {
    this.isKnown = true;
    this.known.resolve();
    this.save();
  }
}

/** Telegram's draft and ours. When it still has what ours was made of, ours is the newer one; clocks may differ. */
function merged(present: ComposedText, own: ComposedText, earlier: readonly string[]): ComposedText {
  const isOld = earlier.some((text) => text.trim() === present.text.trim());
  if (isOld || own.text.includes(present.text)) return own;
  if (present.text.includes(own.text)) return present;
  // Both may have gone on with the same words.
  const isShared = (text: string) => own.text.startsWith(text) && present.text.startsWith(text);
  const shared = Math.max(0, ...earlier.filter(isShared).map((text) => text.length));
  return joined(present, trimmed(without(own, 0, shared)));
}
