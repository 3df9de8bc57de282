import type { Chat } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Account } from "../../models/Account.ts";
import type { Group } from "../../people/Group.ts";
import { type OwnRights, ownRights } from "../../people/ownRights.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import { chatAutoDelete } from "./chatAutoDelete.ts";
import { MemberPreview } from "./MemberPreview.ts";

type Services = Pick<Account, "td" | "people" | "chats">;

/**
 * One chat of any kind, as its page shows it. Nearly all of it is known before the page opens, and follows every
 * change; the chat's own settings are asked for once and followed from then on.
 */
export class ChatInfoViewModel extends ChangeNotifier {
  readonly members: MemberPreview;
  hasFailed = false;
  /** Why. */
  error: unknown;
  private settings: Chat | undefined;
  private readonly autoDelete: ReturnType<typeof chatAutoDelete>;
  private readonly connections = new DisposableStore();

  constructor(
    readonly chatId: number,
    /** Shown until the chat is known. */
    private readonly givenTitle: string,
    private readonly account: Services,
  ) {
    super();
    this.members = this.connections.add(new MemberPreview(chatId, account.td, account.people));
    this.autoDelete = chatAutoDelete(account.td, chatId);
  }

  /** Follows the chat until `dispose`. */
  connect(): void {
    const { people, chats } = this.account;
    this.connections.add(chats.addListener(() => this.notifyListeners()));
    this.connections.add(this.autoDelete.addListener(() => this.notifyListeners()));
    this.connections.add(people.watch(this.chatId, () => this.followGroup()));
    void this.autoDelete.load();
    void this.load();
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  async load(): Promise<void> {
    const { td, people, chats } = this.account;
    this.hasFailed = false;
    this.notifyListeners();
    try {
      this.settings = await td.query({ "@type": "getChat", chat_id: this.chatId });
      if (!this.summary) chats.ingest(this.settings);
    } catch (error) {
      this.hasFailed = true;
      this.error = error;
    }
    this.followGroup();
    if (this.group?.["@type"] === "supergroup") void people.loadGroupInfo(this.chatId);
  }

  /** Undefined for a chat that TDLib never told of. */
  get summary(): ChatSummary | undefined {
    return this.account.chats.find(this.chatId);
  }

  get group(): Group | undefined {
    return this.account.people.group(this.chatId);
  }

  get title(): string {
    const { summary } = this;
    if (summary?.isSavedMessages) return AppStrings.t("savedMessagesTitle");
    return summary?.title || this.givenTitle;
  }

  get isGroupOrChannel(): boolean {
    return this.summary?.kind === "group" || this.isChannel;
  }

  get isChannel(): boolean {
    return this.summary?.kind === "channel";
  }

  get isSecret(): boolean {
    return this.summary?.kind === "secret";
  }

  get memberCount(): number {
    return this.account.people.memberCount(this.chatId);
  }

  /** Empty without one. */
  get username(): string {
    const { group } = this;
    return (group?.["@type"] === "supergroup" && TDParse.primaryUsername(group)) || "";
  }

  /** What its owner says of a group or channel; may be empty. */
  get description(): string {
    return this.account.people.groupInfo(this.chatId)?.description.trim() ?? "";
  }

  /** The user was removed, and can't read there any more. Small groups leave them what they had. */
  get isClosed(): boolean {
    const { group } = this;
    return group?.["@type"] === "supergroup" && group.status["@type"] === "chatMemberStatusBanned";
  }

  /** Some groups and all channels show their members only to administrators. */
  get canSeeMembers(): boolean {
    if (this.group?.status["@type"] === "chatMemberStatusBanned") return false;
    const info = this.account.people.groupInfo(this.chatId);
    if (info?.["@type"] === "supergroupFullInfo") return info.can_get_members;
    return this.ownRights.isMember && (!this.isChannel || this.ownRights.canManageChat);
  }

  /** A new object each time. */
  get ownRights(): OwnRights {
    // Nobody but its administrators adds people to a channel.
    return ownRights(this.group?.status, this.isChannel ? {} : this.account.people.permissions(this.chatId));
  }

  get isPinned(): boolean {
    return this.summary?.isPinned ?? false;
  }

  get isMuted(): boolean {
    return this.summary?.isMuted ?? false;
  }

  get isArchived(): boolean {
    return (this.summary?.archiveOrder ?? 0n) > 0n;
  }

  get messageAutoDeleteTime(): number {
    return this.autoDelete.shown?.seconds ?? 0;
  }

  get canSetAutoDelete(): boolean {
    if (!this.settings || this.isSecret || this.summary?.isSavedMessages) return false;
    return !this.isGroupOrChannel || this.ownRights.canChangeSettings;
  }

  /** Channels and public groups have only one history, that of everybody. */
  get canClearHistory(): boolean {
    return !this.isSecret && (this.settings?.can_be_deleted_only_for_self ?? false);
  }

  setAutoDeleteTime(seconds: number): void {
    void this.autoDelete.choose({ seconds });
  }

  private followGroup(): void {
    if (this.isGroupOrChannel && this.canSeeMembers) void this.members.loadMore();
    this.notifyListeners();
  }
}
