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
    const { chatId: chat_id } = this;
    const { message_sender_id: present } = await this.td.query({ "@type": "getChat", chat_id });
    const id = senderId(sender);
    // Without a choice everybody is who they are, or what they write for.
    if (present ? senderId(present) === id : id > 0 || id === chat_id) return;
    if (present) this.next ??= { sender: present };
    await this.td.query({ "@type": "setChatMessageSender", chat_id, message_sender_id: sender });
  }

  async speakAsChosen(): Promise<void> {
    const { next } = this;
    if (!next) return;
    const chosen = { chat_id: this.chatId, message_sender_id: next.sender };
    try {
      await this.td.query({ "@type": "setChatMessageSender", ...chosen });
      next.told?.resolve();
    } catch (error) {
      next.told?.reject(error);
      throw error;
    } finally {
      if (this.next === next) this.next = undefined;
    }
  }
}
