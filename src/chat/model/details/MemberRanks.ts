import { roleOf } from "../../../people/roleOf.ts";
import type { MemberRole } from "../../../records/MemberRole.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** The rank of a member in a chat. */
interface Rank {
  readonly role: MemberRole;
  readonly title?: string;
}

/** As they were when the chat was open last: names don't move aside for them each time. */
const lastRanks = perAccount((_: TdAccount, _chatId: number) => ({
  byUser: new Map<number, Rank>(),
  hasAdministrators: false,
}));

/** What those who write in a group are there. */
export class MemberRanks {
  private readonly last: ReturnType<typeof lastRanks>;
  private readonly answered = new Set<number>();
  private readonly loading = new Map<number, Promise<void>>();
  private administrators: Promise<void> | undefined;
  private hasAdministrators = false;

  constructor(
    private readonly state: Pick<ConversationState, "chatId" | "isDisposed" | "supergroupId">,
    private readonly td: TdAccount,
  ) {
    this.last = lastRanks(td, state.chatId);
  }

  /** False as long as the rank may be that of another day. */
  isAnswered(userId: number): boolean {
    return this.hasAdministrators || this.answered.has(userId);
  }

  /** It was told at some time. */
  isKnown(userId: number): boolean {
    return this.last.hasAdministrators || this.last.byUser.has(userId);
  }

  get(userId: number): Rank | undefined {
    return this.last.byUser.get(userId);
  }

  /** In a large group messages bear their senders' titles, and TDLib keeps its few administrators on this device. */
  load(userId: number): Promise<void> {
    if (this.state.supergroupId !== undefined) {
      this.administrators ??= this.loadAdministrators();
      return this.administrators;
    }
    const loading = this.loading.get(userId) ?? this.loadMember(userId);
    this.loading.set(userId, loading);
    return loading;
  }

  private async loadAdministrators(): Promise<void> {
    const { chatId: chat_id } = this.state;
    const reply = await this.untilAnswered(() =>
      this.td.query({ "@type": "getChatAdministrators", chat_id }),
    );
    this.hasAdministrators = true;
    if (!reply) return;
    const { byUser } = this.last;
    this.last.hasAdministrators = true;
    byUser.clear();
    for (const { user_id, is_owner, custom_title } of reply.administrators)
      byUser.set(user_id, {
        role: is_owner ? "owner" : "admin",
        title: custom_title.trim() || undefined,
      });
  }

  private async loadMember(user_id: number): Promise<void> {
    const { chatId: chat_id } = this.state;
    const member_id = { "@type": "messageSenderUser", user_id } as const;
    const member = await this.untilAnswered(() =>
      this.td.query({ "@type": "getChatMember", chat_id, member_id }),
    );
    this.answered.add(user_id);
    const { byUser } = this.last;
    if (!member && byUser.has(user_id)) return;
    byUser.set(user_id, {
      role: roleOf(member?.status),
      title: member?.tag?.trim() || undefined,
    });
  }

  private untilAnswered<T>(load: () => Promise<T>): Promise<T | undefined> {
    return untilAnswered(load, () => !this.state.isDisposed).catch(() => undefined);
  }
}
