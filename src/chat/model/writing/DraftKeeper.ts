import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { Deferred } from "../../../base/Deferred.ts";
import type { Account } from "../../../models/Account.ts";
import { whenSaved } from "../../../platform/whenSaved.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest } from "../sending/composedText.ts";
import type { KeptMessage } from "./FormContents.ts";
import { hidesDraft, takesDraft } from "./hidesDraft.ts";
import { SharedDraft } from "./SharedDraft.ts";
import type { Turns } from "./Turns.ts";
import { type UnfinishedForm, unfinishedForm } from "./UnfinishedForm.ts";

export type WritingOwner = Pick<Account, "people" | "td" | "topics">;

interface Conversation {
  readonly chatId: number;
  readonly topicId?: number;
}

/** Keeps the next message of a chat or topic: on the disk, at Telegram, and as other devices left it. */
export class DraftKeeper extends ChangeNotifier {
  private shared = new SharedDraft();
  private readonly known = new Deferred<void>();
  private isMakingSure = false;
  /** Nothing changes under the user's hands: what they write goes over whatever comes meanwhile. */
  isBeingTyped = false;

  constructor(
    private readonly account: WritingOwner,
    private readonly place: Conversation,
    private readonly turns: Turns,
  ) {
    super();
  }

  /** Goes on with what an earlier run left. */
  begin(): void {
    const { td } = this.account;
    const { chatId, topicId } = this.place;
    this.shared = new SharedDraft(this.form.content);
    td.resources.add(
      td.updates.listen((update) => {
        const type = update["@type"];
        if (type !== "updateChatDraftMessage" && type !== "updateForumTopic") return;
        const itsTopic = type === "updateForumTopic" ? update.forum_topic_id : undefined;
        if (update.chat_id !== chatId || itsTopic !== topicId) return;
        // TDLib may only hide it.
        const isDoubtful = !update.draft_message && topicId === undefined && this.text.text !== "";
        if (isDoubtful) void this.load();
        else this.hear(update.draft_message);
      }),
    );
  }

  /** Telegram's draft is in it. */
  get whenKnown(): Promise<void> {
    return this.known.promise;
  }

  /** Asks for Telegram's draft. Without a network, that of a topic may never come. */
  async load(): Promise<void> {
    const { td, topics, people } = this.account;
    const { chatId, topicId } = this.place;
    if (topicId === undefined) {
      const chat = await td.ask({ "@type": "getChat", chat_id: chatId });
      if (chat?.draft_message || (chat && !hidesDraft(chat, people))) this.hear(chat.draft_message);
      else if (chat) this.turns.take(() => this.know());
    } else if (await topics.of(chatId).whenKnown(topicId)) {
      this.hear(topics.of(chatId).find(topicId)?.draft);
    }
  }

  loadOnce(): void {
    if (!this.shared.isHeard) void this.load();
  }

  private get form(): UnfinishedForm<KeptMessage> {
    return unfinishedForm(this.account.td, "message", this.place);
  }

  get text(): ComposedText {
    return this.shared.text;
  }

  set text(text: ComposedText) {
    this.shared.text = text;
  }

  /** Nobody will ever ask for it. */
  forget(): void {
    const { isHeard } = this.shared;
    this.shared = new SharedDraft();
    this.shared.isHeard = isHeard;
    this.form.keep(undefined);
  }

  /** On the disk it's safe, also what Telegram has: TDLib doesn't tell of every draft, and of some it stops to tell. */
  keep(): void {
    this.form.keep(this.shared.kept);
  }

  /** Gives it to the other devices, too. */
  share(): void {
    this.keep();
    const { untold, isUncertain } = this.shared;
    // Nothing is written over what isn't in it yet.
    if (this.turns.isAnybodyWaiting) return;
    if (untold) void this.tell(untold);
    else if (isUncertain) void this.makeSure();
  }

  private async tell(text: ComposedText): Promise<void> {
    const { account, place, shared } = this;
    const { chatId, topicId } = place;
    const request = draftRequest(chatId, text, topicId);
    shared.tell(text);
    try {
      await whenSaved(account.td.preferences);
      await account.td.query(request).finally(() => shared.answer());
    } catch {
      // Where the user can't write, it is refused each time.
      shared.refuse(text);
      return;
    }
    const draft = request.draft_message as draftMessage | undefined;
    if (topicId !== undefined) account.topics.of(chatId).keepDraft(topicId, draft);
    await this.makeSure();
  }

  /**
   * TDLib answers without a line, too. Once there is one, it may load the chat before Telegram has the text, and say that
   * there is none.
   */
  private async makeSure(): Promise<void> {
    if (this.isMakingSure) return;
    this.isMakingSure = true;
    try {
      for (let text: ComposedText | undefined; text !== this.shared.latest; ) {
        text = this.shared.latest;
        if (!text) return;
        if (await this.isAtTelegram(text)) this.shared.confirm(text);
        else this.shared.refuse(text);
      }
      this.keep();
    } catch {
      // The topic is gone, or the account. Whoever comes back to the text asks again.
    } finally {
      this.isMakingSure = false;
    }
  }

  private async isAtTelegram({ text }: ComposedText): Promise<boolean> {
    const { people, td } = this.account;
    const { chatId: chat_id, topicId: forum_topic_id } = this.place;
    // Until then Telegram may not have been told.
    await whenSaved(td.preferences);
    if (forum_topic_id === undefined) {
      // What is asked later is answered later.
      await td.whenUpToDate();
      // The user may have been put out before Telegram got it.
      return takesDraft(await td.query({ "@type": "getChat", chat_id }), people);
    }
    const { draft_message } = await td.query({ "@type": "getForumTopic", chat_id, forum_topic_id });
    return draftOf(draft_message).text.trim() === text.trim();
  }

  /** Telegram's draft, or what another device wrote. */
  private hear(draft: draftMessage | undefined): void {
    if (this.shared.isHeard && this.isBeingTyped) return;
    this.turns.take(() => {
      const before = this.text;
      this.shared.hear(draftOf(draft));
      this.know();
      if (this.text !== before) this.notifyListeners();
    });
  }

  private know(): void {
    this.shared.isHeard = true;
    this.known.resolve();
    this.share();
  }
}
