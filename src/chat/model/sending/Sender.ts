import type { Message } from "../../../../protocol/generated/td.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { checkAllowed, forwardAll } from "../actions/forwardMessages.ts";
import type { OutboxOwner } from "../outbox/ChatOutbox.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { contents } from "./contents.ts";
import type { OutboxBubbles, SendOptions } from "./OutboxBubbles.ts";

const diceEmoji = new Set(["🎲", "🎯", "🏀", "⚽", "🎳", "🎰"]);

/** The ways in which the user says something. */
export class Sender {
  private readonly td: TdAccount;

  constructor(
    private readonly state: ConversationState,
    private readonly account: OutboxOwner & Pick<Account, "people" | "replyKeyboards">,
    private readonly outbox: OutboxBubbles,
  ) {
    this.td = account.td;
  }

  async formatted(text: ComposedText, date?: Date): Promise<boolean> {
    const trimmed = text.text.trim();
    if (trimmed === "") return false;
    const isDice = text.entities.length === 0 && diceEmoji.has(trimmed);
    return this.outbox.sendDraft(isDice ? contents.dice(trimmed) : contents.text(text), date);
  }

  /** What nobody wrote in the input field. */
  plain(text: string, options?: SendOptions): void {
    const trimmed = { text: text.trim(), entities: [] };
    if (trimmed.text !== "") void this.outbox.sendText(trimmed, options);
    this.state.notifyListeners();
  }

  /** `source` is the message in which it was tapped: in a group only its bot is meant, and its topic. */
  command(text: string, source?: ChatMessage): void {
    const command = text.trim();
    if (!command.startsWith("/")) return;
    const bot = this.state.isGroup ? this.account.people.person(source?.senderId ?? 0) : undefined;
    const isNamed = bot?.isBot && bot.username && !command.includes("@");
    this.plain(isNamed ? `${command}@${bot.username}` : command, { topicId: source?.topicId });
  }

  botStart(): void {
    if (!this.state.isBot) return;
    this.state.botStartSent = true;
    this.plain("/start");
  }

  /** `setter` is the message that brought the keyboard. */
  keyboardButton(label: string, setter?: ChatMessage): void {
    if (label.trim() === "") return;
    const { chatId, isGroup } = this.state;
    this.account.replyKeyboards.use(chatId);
    // Most bots hear nothing else in a group.
    this.plain(label, { answered: isGroup ? setter : undefined, topicId: setter?.topicId });
  }

  async poll(question: string, options: readonly string[], takeBack?: () => boolean): Promise<void> {
    const kept = notBlank(options);
    if (question.trim() === "" || kept.length < 2) return;
    // A channel takes no others.
    await this.outbox.sendForm(contents.poll(question.trim(), kept, this.state.isChannel), takeBack);
  }

  async checklist(title: string, tasks: readonly string[], takeBack?: () => boolean): Promise<void> {
    const kept = notBlank(tasks);
    if (title.trim() === "" || kept.length === 0) return;
    await this.outbox.sendForm(contents.checklist(title.trim(), kept), takeBack);
  }

  typing(): void {
    const action = { "@type": "chatActionTyping" } as const;
    void this.td.ask({
      "@type": "sendChatAction",
      chat_id: this.state.chatId,
      ...this.state.address,
      action,
    });
  }

  repeat(message: ChatMessage): void {
    if (message.contentType === "messageText") this.plain(message.sourceText, { topicId: message.topicId });
    else if (message.contentType === "messagePhoto" && message.image) {
      void this.copy(this.state.chatId, message.id, message.topicId).catch((error) =>
        this.outbox.failures.add({ error, keptAs: "none" }),
      );
    }
  }

  /** Sends the music of a message of another chat. */
  async audioOf(fromChatId: number, { id, music }: ChatMessage): Promise<void> {
    await checkAllowed(this.td, fromChatId, [id], "can_be_copied");
    if (music?.file && music.file.id > 0) {
      try {
        const source = { chatId: fromChatId, messageId: id };
        return await this.outbox.sendForm(contents.knownAudio(music), () => true, source);
      } catch {
        // Not every file may be sent by its id: a copy of the whole message may still go.
      }
    }
    await this.copy(fromChatId, id);
  }

  /** A failed message, with the others of its album that failed. */
  together(id: number): readonly number[] {
    const { window } = this.state;
    const album = window.get(id)?.mediaAlbumId;
    const others = album
      ? window.all.filter(({ isFailed, mediaAlbumId }) => isFailed && mediaAlbumId === album)
      : [];
    return others.length > 0 ? others.map((one) => one.id) : [id];
  }

  /** Sends a failed message again, an album as a whole. */
  async retry(id: number): Promise<void> {
    if (this.outbox.retryLocal(id)) return;
    const { td, state } = this;
    const known = await Promise.all(
      this.together(id).map((message_id) =>
        td.ask({ "@type": "getMessage", chat_id: state.chatId, message_id }),
      ),
    );
    const hasFailed = (message: Message | undefined): message is Message =>
      message?.sending_state?.["@type"] === "messageSendingStateFailed";
    await this.outbox.sendAnew(known.filter(hasFailed));
  }

  private copy(fromChatId: number, messageId: number, topicId = this.state.nextTopicId): Promise<number> {
    const { price: stars } = this.outbox;
    const fate = { sendCopy: true, stars, topicId };
    return forwardAll(this.account, fromChatId, [messageId], this.state.chatId, fate);
  }
}

const notBlank = (texts: readonly string[]) => texts.map((text) => text.trim()).filter((text) => text !== "");
