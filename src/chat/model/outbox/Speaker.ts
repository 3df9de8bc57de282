import type { MessageSender } from "../../../../protocol/generated/td.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/**
 * As whom the user posts in a chat. TDLib sends everything as whoever is chosen at the moment when it is asked: so it is
 * told before who spoke, and hears of the user's next choice only once nothing older waits.
 */
export class Speaker {
  private next: { readonly sender: MessageSender; readonly told?: Deferred<void> } | undefined;

  constructor(
    private readonly td: Pick<TdAccount, "query">,
    private readonly chatId: number,
  ) {}

  /** The user's choice, as long as TDLib has another one. */
  get chosen(): MessageSender | undefined {
    return this.next?.sender;
  }

  /** Fails when Telegram refuses. */
  choose(sender: MessageSender): Promise<void> {
    // Nobody needs to hear of the older one any more.
    this.next?.told?.resolve();
    const told = new Deferred<void>();
    this.next = { sender, told };
    return told.promise;
  }

  /** Resolves when TDLib speaks as this one. What the user chose before comes back with `speakAsChosen`. */
  async speakAs(sender: MessageSender): Promise<void> {
    const present = await this.present();
    const id = senderId(sender);
    // Without a choice everybody is who they are, or what they write for.
    if (present ? senderId(present) === id : id > 0 || id === this.chatId) return;
    if (present) this.next ??= { sender: present };
    await this.change(sender, present);
  }

  async speakAsChosen(): Promise<void> {
    const { next } = this;
    if (!next) return;
    const end = () => {
      if (this.next === next) this.next = undefined;
    };
    try {
      await this.change(next.sender, await this.present(), end);
      next.told?.resolve();
    } catch (error) {
      next.told?.reject(error);
      throw error;
    } finally {
      end();
    }
  }

  private async present(): Promise<MessageSender | undefined> {
    const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    return chat.message_sender_id;
  }

  /** TDLib speaks as somebody at once, and goes on doing so when Telegram refuses: then it has to be told who spoke before. */
  private async change(
    to: MessageSender,
    from: MessageSender | undefined,
    onRefused = () => {},
  ): Promise<void> {
    try {
      await this.tell(to);
    } catch (error) {
      onRefused();
      await this.goBackTo(from).catch(() => {});
      throw error;
    }
  }

  private async goBackTo(sender: MessageSender | undefined): Promise<void> {
    const request = { "@type": "getChatAvailableMessageSenders", chat_id: this.chatId } as const;
    // Who never chose anybody is the first of them.
    const before = sender ?? (await this.td.query(request)).senders[0]?.sender;
    if (before) await this.tell(before);
  }

  private async tell(message_sender_id: MessageSender): Promise<void> {
    await this.td.query({ "@type": "setChatMessageSender", chat_id: this.chatId, message_sender_id });
  }
}
