import type * as td from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { FrameTask } from "../../base/FrameTask.ts";
import { NameQuery } from "../../base/names/NameQuery.ts";
import { watchTexts } from "../../l10n/watchTexts.ts";
import type { ForumTopic } from "./ForumTopic.ts";
import type { TopicsOwner } from "./ForumTopics.ts";
import { TopicMutes } from "./TopicMutes.ts";
import { TopicSwitches } from "./TopicSwitches.ts";
import { inOrder, topicRow } from "./topicRow.ts";

/** What is known of each topic of a forum, and how views show it. */
export class TopicTable extends ChangeNotifier {
  /** Those to show, in their order: another list whenever one of them changed. */
  topics: readonly ForumTopic[] = emptyList;
  readonly switches: TopicSwitches;
  /** As TDLib told them, but for what the user has read and what came since. */
  readonly told = new Map<number, td.forumTopic>();
  private readonly rows = new Map<number, ForumTopic>();
  private marks: ReadonlyMap<number, number> | undefined;
  /** Pinned topics as Telegram gave them; one that was pinned since stands before them. */
  private pinned: readonly number[] = [];
  private readonly mutes: TopicMutes;
  protected readonly publishing = new FrameTask(() => this.publish());
  protected readonly connections = new DisposableStore();

  constructor(
    readonly chatId: number,
    protected readonly account: TopicsOwner,
  ) {
    super();
    const { chats, people, td, unwanted } = account;
    const renew = (topicId: number) => this.renew(topicId);
    this.switches = new TopicSwitches(chatId, td, renew, () => chats.find(chatId)?.isMuted);
    this.mutes = new TopicMutes(td, renew);
    const renewAll = () => {
      for (const id of this.told.keys()) this.renew(id);
    };
    this.connections.add(watchTexts(renewAll));
    this.connections.add(unwanted.addListener(renewAll));
    this.connections.add(
      people.changes.listen(({ id, what }) => {
        if (what !== "look") return;
        for (const { id: topicId, lastMessage } of this.all) if (lastMessage?.senderId === id) renew(topicId);
      }),
    );
    let isMuted = this.isForumMuted;
    this.connections.add(
      chats.addListener(() => {
        if (isMuted === this.isForumMuted) return;
        isMuted = this.isForumMuted;
        renewAll();
      }),
    );
  }

  /** The hidden ones too. */
  get all(): readonly ForumTopic[] {
    return [...this.rows.values()];
  }

  find(topicId: number): ForumTopic | undefined {
    return this.rows.get(topicId);
  }

  search(text: string): readonly ForumTopic[] {
    const query = new NameQuery(text);
    return query.find(this.topics, ({ name }) => query.likeness(name));
  }

  /** How far the user has read each topic: another map whenever that changes. */
  get readMarks(): ReadonlyMap<number, number> {
    this.marks ??= new Map(this.all.map((topic) => [topic.id, topic.lastReadInboxMessageId]));
    return this.marks;
  }

  /** Telegram's order of pinned topics, and which ones it is about. */
  sortPinned(pinned: readonly number[], among: ReadonlySet<number>): void {
    this.pinned = [...pinned, ...this.pinned.filter((id) => !among.has(id))];
  }

  put(topic: td.forumTopic): void {
    const { info, is_pinned, notification_settings } = topic;
    const { forum_topic_id: id } = info;
    const before = this.told.get(id);
    if (is_pinned !== (before?.is_pinned ?? false))
      this.pinned = [...(is_pinned ? [id] : []), ...this.pinned.filter((other) => other !== id)];
    if (notification_settings !== before?.notification_settings) this.mutes.take(id, notification_settings);
    this.told.set(id, topic);
    this.renew(id);
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  setMuted(topicId: number, isMuted: boolean): Promise<void> {
    return this.switches.of("topicMuted", topicId).choose({ isMuted });
  }

  setPinned(topicId: number, isPinned: boolean): Promise<void> {
    return this.switches.of("topicPinned", topicId).choose({ isPinned });
  }

  /** The user wrote something for the topic; Telegram is told by who has the text. */
  keepDraft(topicId: number, draft_message: td.draftMessage | undefined): void {
    const topic = this.told.get(topicId);
    if (topic) this.put({ ...topic, draft_message });
  }

  forget(topicId: number): void {
    this.told.delete(topicId);
    this.rows.delete(topicId);
    this.marks = undefined;
    this.publishing.schedule();
  }

  /** Shows at once what the next frame would have shown. */
  publish(): void {
    if (this.isDisposed) return;
    this.publishing.dispose();
    this.topics = inOrder(this.rows.values(), this.pinned);
    this.notifyListeners();
  }

  override dispose(): void {
    this.mutes.dispose();
    this.publishing.dispose();
    this.connections.dispose();
    super.dispose();
  }

  private renew(topicId: number): void {
    const topic = this.told.get(topicId);
    if (!topic) return;
    const { switches, mutes, chatId } = this;
    const { people, unwanted } = this.account;
    const row = topicRow(topic, {
      chatId,
      isPinned: switches.of("topicPinned", topicId).value.isPinned ?? topic.is_pinned,
      isMuted: ({ use_default_mute_for }) =>
        switches.of("topicMuted", topicId).value.isMuted ??
        (use_default_mute_for ? this.isForumMuted : mutes.isMuted(topicId)),
      people,
      unwanted,
    });
    this.rows.set(topicId, row);
    if (this.marks?.get(topicId) !== row.lastReadInboxMessageId) this.marks = undefined;
    this.publishing.schedule();
  }

  private get isForumMuted(): boolean {
    return this.account.chats.find(this.chatId)?.isMuted ?? false;
  }
}
