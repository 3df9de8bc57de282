import type { People } from "../../../people/People.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { checklistTicks, withTicks } from "./checklistTicks.ts";
import { ownReactions, withOwn, withReactions } from "./ownReactions.ts";

/** What the user leaves on messages shows at once; when Telegram refuses it, they are as Telegram has them. */
export class MessageMarks {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly people: Pick<People, "me">,
  ) {}

  tick(messageId: number, taskId: number, isDone: boolean): Promise<void> {
    const ticks = checklistTicks(this.td, this.state.chatId, messageId);
    return this.show(messageId, ticks.choose({ [taskId]: isDone }));
  }

  /** A reaction goes by its emoji, or the number of a custom one. */
  react(messageId: number, reaction: string, isGiven: boolean): Promise<void> {
    const { td, state, people } = this;
    const present = state.window.get(messageId)?.reactions ?? [];
    const wanted = withOwn(present, reaction, isGiven, people.me?.isPremium ?? false);
    return this.show(messageId, ownReactions(td, state.chatId).choose({ [messageId]: wanted }));
  }

  private async show(messageId: number, answer: Promise<void>): Promise<void> {
    this.renew(messageId);
    try {
      await answer;
    } catch (error) {
      const message = { chat_id: this.state.chatId, message_id: messageId };
      const told = await this.td.ask({ "@type": "getMessage", ...message });
      this.renew(messageId, told && TDParse.message(told));
      throw error;
    }
  }

  private renew(messageId: number, told?: ChatMessage): void {
    const { state, td } = this;
    const isChanged = state.window.change(messageId, (message) => {
      const { checklist, reactions } = told ?? message;
      return withMarks({ ...message, checklist, reactions }, td, state.chatId);
    });
    if (isChanged) state.notifyListeners();
  }
}

/** The message as the user left it. */
export const withMarks = (message: ChatMessage, td: TdAccount, chatId: number): ChatMessage =>
  withReactions(withTicks(message, td, chatId), td, chatId);
