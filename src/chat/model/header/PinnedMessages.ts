import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const mostPinned = 50;

/** The messages of the pinned bar, the newest first. */
export class PinnedMessages {
  private isLoading = false;
  /** Something changed while the messages were on their way. */
  private isStale = false;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  async load(): Promise<void> {
    // Many may change at once: one more request takes in all that the first may have missed.
    this.isStale = this.isLoading;
    if (this.isLoading) return;
    this.isLoading = true;
    const { state } = this;
    const search = () =>
      this.td.query({
        "@type": "searchChatMessages",
        chat_id: state.chatId,
        ...state.address,
        query: "",
        from_message_id: 0,
        offset: 0,
        limit: mostPinned,
        filter: { "@type": "searchMessagesFilterPinned" },
      });
    const reply = await untilAnswered(search, () => !state.isDisposed).catch(() => undefined);
    this.isLoading = false;
    if (this.isStale) return this.load();
    if (reply) this.follow(TDParse.messages(reply));
  }

  get hasNext(): boolean {
    return this.state.pinnedIndex < this.state.pinnedMessages.length - 1;
  }

  /** Positive steps go to older messages. */
  step(by: 1 | -1): ChatMessage | undefined {
    const message = this.state.pinnedMessages[this.state.pinnedIndex + by];
    if (!message) return undefined;
    this.state.pinnedIndex += by;
    this.state.pinnedDismissed = false;
    this.state.notifyListeners();
    return message;
  }

  dismiss(): void {
    this.state.pinnedDismissed = true;
    this.state.notifyListeners();
  }

  async pin(message: ChatMessage): Promise<void> {
    await this.td.query({
      "@type": "pinChatMessage",
      chat_id: this.state.chatId,
      message_id: message.id,
      disable_notification: true,
      only_for_self: false,
    });
    this.state.pinnedDismissed = false;
    this.show([message, ...this.state.pinnedMessages.filter((other) => other.id !== message.id)], 0);
  }

  async unpin(message: ChatMessage): Promise<void> {
    await this.td.query({
      "@type": "unpinChatMessage",
      chat_id: this.state.chatId,
      message_id: message.id,
    });
    const unpinned = this.state.pinnedMessages.findIndex((other) => other.id === message.id);
    const index = this.state.pinnedIndex - (unpinned >= 0 && unpinned <= this.state.pinnedIndex ? 1 : 0);
    this.state.pinnedDismissed = false;
    this.remove([message.id], index);
  }

  remove(ids: readonly number[], index = this.state.pinnedIndex): void {
    const rest = this.state.pinnedMessages.filter((message) => !ids.includes(message.id));
    if (rest.length < this.state.pinnedMessages.length) this.show(rest, index);
  }

  /** A bar that the user closed is there again for what was pinned since. */
  private follow(messages: readonly ChatMessage[]): void {
    const [newest] = messages;
    const isNew = newest && newest.id > (this.state.pinnedMessages[0]?.id ?? 0);
    if (isNew) this.state.pinnedDismissed = false;
    this.show(messages, isNew ? 0 : this.state.pinnedIndex);
  }

  private show(messages: readonly ChatMessage[], index: number): void {
    this.state.pinnedMessages = messages;
    this.state.pinnedIndex = Math.max(0, Math.min(index, messages.length - 1));
    if (messages.length === 0) this.state.pinnedDismissed = false;
    this.state.notifySoon();
  }
}
