import { emptyList } from "../../../base/emptyList.ts";
import type { UnwantedMessages } from "../../../people/UnwantedMessages.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { messagePins } from "./messagePins.ts";

const mostPinned = 50;

/** The messages of the pinned bar, the newest first. */
export class PinnedMessages {
  /** With those that the user doesn't want to see. */
  private all: readonly ChatMessage[] = emptyList;
  private isLoading = false;
  /** Something changed while the messages were on their way. */
  private isStale = false;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly unwanted: UnwantedMessages,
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
    if (reply) this.follow(this.asChosen(TDParse.messages(reply)));
  }

  /** Or the user has chosen so, and Telegram doesn't have it yet. */
  isPinned({ id, isPinned = false }: ChatMessage): boolean {
    return messagePins(this.td, this.state.chatId).value[id] ?? isPinned;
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

  /** Shows at once; goes back and fails when Telegram refuses. */
  async pin(message: ChatMessage): Promise<void> {
    const answer = this.choose(message, true);
    this.state.pinnedDismissed = false;
    this.show([message, ...this.all.filter((other) => other.id !== message.id)], 0);
    await answer;
  }

  /** The same the other way round. */
  async unpin(message: ChatMessage): Promise<void> {
    const { pinnedMessages, pinnedIndex } = this.state;
    const answer = this.choose(message, false);
    const unpinned = pinnedMessages.findIndex((other) => other.id === message.id);
    this.state.pinnedDismissed = false;
    this.remove([message.id], pinnedIndex - (unpinned >= 0 && unpinned <= pinnedIndex ? 1 : 0));
    await answer;
  }

  private async choose({ id }: ChatMessage, isPinned: boolean): Promise<void> {
    try {
      await messagePins(this.td, this.state.chatId).choose({ [id]: isPinned });
    } catch (error) {
      await this.load();
      throw error;
    }
  }

  remove(ids: readonly number[], index = this.state.pinnedIndex): void {
    const rest = this.all.filter((message) => !ids.includes(message.id));
    if (rest.length < this.all.length) this.show(rest, index);
  }

  /** Other messages are unwanted now. */
  apply(): void {
    this.show(this.all, this.state.pinnedIndex);
  }

  /** A message of the chat says something else now. */
  renew(id: number): void {
    if (!this.all.some((message) => message.id === id)) return;
    this.apply();
    void this.load();
  }

  /** With what the user pinned or unpinned and Telegram doesn't have yet. */
  private asChosen(messages: readonly ChatMessage[]): readonly ChatMessage[] {
    const { chatId, window } = this.state;
    const pins = Object.entries(messagePins(this.td, chatId).value);
    if (pins.length === 0) return messages;
    const others = messages.filter(({ id }) => pins.every(([chosen]) => Number(chosen) !== id));
    const pinned = pins.flatMap(([id, isPinned]) => (isPinned && window.get(Number(id))) || []);
    return [...others, ...pinned].sort((a, b) => b.id - a.id);
  }

  /** A bar that the user closed is there again for what was pinned since. */
  private follow(messages: readonly ChatMessage[]): void {
    const [newest] = this.wanted(messages);
    const isNew = newest && newest.id > (this.state.pinnedMessages[0]?.id ?? 0);
    if (isNew) this.state.pinnedDismissed = false;
    this.show(messages, isNew ? 0 : this.state.pinnedIndex);
  }

  private show(messages: readonly ChatMessage[], index: number): void {
    const shown = this.wanted(messages);
    this.all = messages;
    this.state.pinnedMessages = shown;
    this.state.pinnedIndex = Math.max(0, Math.min(index, shown.length - 1));
    if (shown.length === 0) this.state.pinnedDismissed = false;
    this.state.notifySoon();
  }

  /** As they are by now: an edit is loaded before it is found among those that are pinned. */
  private wanted(messages: readonly ChatMessage[]): readonly ChatMessage[] {
    const { window } = this.state;
    return messages.filter((message) => !this.unwanted.has(window.get(message.id) ?? message));
  }
}
