import type { MessageSender } from "../../../../protocol/generated/td.ts";
import { Deferred } from "../../../base/Deferred.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/**
 * As whom the user posts in a chat. TDLib sends everything as whoever is chosen at the moment when it is asked: so it is
 * told before who spoke, and hears of the user's next choice only once nothing older waits.
 */
export class Speaker {
  private next: { readonly sender: MessageSender; readonly told?: Deferred<void> } | undefined;
  /** As whom TDLib speaks; undefined until somebody wants to know. */
  private present: { readonly sender: MessageSender | undefined } | undefined;
  private news: Disposable | undefined;

  constructor(
    private readonly td: Pick<TdAccount, "query" | "updates">,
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

  /** Finds out as whom TDLib speaks, and follows it from then on: so no message has to wait for that. */
  async listen(): Promise<void> {
    this.news ??= this.td.updates.listen((update) => {
      if (update["@type"] === "updateChatMessageSender" && update.chat_id === this.chatId)
        this.present = { sender: update.message_sender_id };
    });
    if (this.present) return;
    const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    this.present = { sender: chat.message_sender_id };
  }

  /** Whether TDLib is known to speak as this one. */
  isSpeakingAs(sender: MessageSender): boolean {
    if (!this.present) return false;
    const id = senderId(sender);
    const present = this.present.sender;
    // Without a choice everybody is who they are, or what they write for.
    return present ? senderId(present) === id : id > 0 || id === this.chatId;
  }

  /** Resolves when TDLib speaks as this one. What the user chose before comes back with `speakAsChosen`. */
  async speakAs(sender: MessageSender): Promise<void> {
    await this.listen();
    if (this.isSpeakingAs(sender)) return;
    const present = this.present?.sender;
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
      await this.listen();
      await this.change(next.sender, this.present?.sender, end);
      next.told?.resolve();
    } catch (error) {
      next.told?.reject(error);
      throw error;
    } finally {
      end();
    }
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
