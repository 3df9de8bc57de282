import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

interface Conversation {
  readonly model: { readonly chatId: number; readonly topicId?: number };
  /** The user has its newest messages before them. */
  readonly showsEnd: boolean;
}

/** The conversations on screen, by which it is known what the user sees anyway. */
export const openConversations = perAccount((_: TdAccount) => new Set<Conversation>());
