import type { chatMessageSender, MessageSender } from "../../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { Reader } from "../../../base/Reader.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { Account } from "../../../models/Account.ts";
import type { People } from "../../../people/People.ts";
import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import { senderId } from "../../../records/senderId.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import { ChatOutbox, type OutboxOwner } from "../outbox/ChatOutbox.ts";
import { MessageSenderOption } from "../records/MessageSenderOption.ts";

type Options = readonly MessageSenderOption[];

/** What there was in whichever group, for those that open for the first time. */
const anywhereKey = "postingIdentities";
const readSenders = Reader.list(
  Reader.fields({ sender: Reader.fields({ "@type": Reader.text }) }) as unknown as Reader<chatMessageSender>,
);

/** As whom the user may post in a chat, and does: the same for every field from which something goes there. */
export class PostingIdentities extends ChangeNotifier {
  static readonly of = perAccount(
    (account: OutboxOwner & Pick<Account, "people">, chatId: number) =>
      new PostingIdentities(account.td, account.people, ChatOutbox.of(account, chatId)),
  );

  /** Undefined until the chat was open once. */
  private options: Options | undefined;
  selected: MessageSenderOption | undefined;
  /** What TDLib says is chosen. */
  private chosen: MessageSender | undefined;
  private openFields = 0;

  private constructor(
    private readonly td: TdAccount,
    private readonly people: People,
    private readonly box: ChatOutbox,
  ) {
    super();
  }

  get all(): Options {
    return this.options ?? this.expected();
  }

  get canChoose(): boolean {
    return this.all.length > 1;
  }

  /** Whoever may post as a channel in one public group may do so in all of them. */
  private expected(): Options {
    const group = this.people.group(this.box.chatId);
    const isPublic =
      group?.["@type"] === "supergroup" &&
      !group.is_channel &&
      (group.has_linked_chat || (group.usernames?.active_usernames.length ?? 0) > 0);
    const known = isPublic && readStored(this.td.preferences, anywhereKey, readSenders);
    return known ? known.map((entry) => this.option(entry)) : emptyList;
  }

  /** A field shows who speaks, until the returned function is called: what is sent meanwhile goes out under that name. */
  open(): () => void {
    const { td, box } = this;
    const news = td.updates.listen((update) => {
      if (update["@type"] === "updateChatMessageSender" && update.chat_id === box.chatId)
        this.note(update.message_sender_id);
    });
    this.openFields += 1;
    this.changed();
    return () => {
      news.dispose();
      this.openFields -= 1;
      this.changed();
    };
  }

  private changed(): void {
    this.box.showSender(this.openFields > 0 && this.canChoose ? this.selected?.sender : undefined);
    this.notifyListeners();
  }

  /** Asks for everything: the chat itself may not be open. */
  async renew(): Promise<void> {
    const chat = await this.td.ask({ "@type": "getChat", chat_id: this.box.chatId });
    if (chat) this.note(chat.message_sender_id);
    await this.load();
  }

  async load(): Promise<void> {
    const request = { "@type": "getChatAvailableMessageSenders", chat_id: this.box.chatId } as const;
    const isWanted = () => this.openFields > 0;
    const reply = await untilAnswered(() => this.td.query(request), isWanted).catch(() => undefined);
    if (!reply) return;
    const wanted = this.chosen ?? this.selected?.sender;
    this.options = reply.senders.map((entry) => this.option(entry));
    if (this.options.length > 1) remember(this.td.preferences, anywhereKey, JSON.stringify(reply.senders));
    this.selected = find(this.options, wanted) ?? this.options[0];
    this.changed();
  }

  /** TDLib tells as whom the user posts from now on. */
  note(told: MessageSender | undefined): void {
    // It may just be speaking as somebody else, for what was sent before.
    const sender = this.box.chosenSender ?? told;
    this.chosen = sender;
    const option = find(this.all, sender);
    if (sender && !option) {
      if (this.options) void this.load();
      return;
    }
    this.selected = option ?? this.all[0];
    this.changed();
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  async select(option: MessageSenderOption): Promise<void> {
    const old = this.selected;
    this.selected = option;
    this.changed();
    try {
      await this.box.chooseSender(option.sender);
    } catch (error) {
      // A choice made meanwhile stays.
      if (this.selected === option) {
        this.selected = old;
        this.chosen = old?.sender;
        this.changed();
      }
      throw error;
    }
  }

  private option({ sender, needs_premium }: chatMessageSender): MessageSenderOption {
    const id = senderId(sender);
    const party = this.people.party(id);
    const title = party?.name ?? AppStrings.t(id > 0 ? "chatMeLabel" : "tabChannels");
    return { sender, id, title, photo: party?.photo, needsPremium: needs_premium };
  }
}

function find(options: Options, sender: MessageSender | undefined): MessageSenderOption | undefined {
  return sender && options.find((option) => MessageSenderOption.sameSender(option, sender));
}
