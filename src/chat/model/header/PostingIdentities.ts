import type { chatMessageSender, MessageSender } from "../../../../protocol/generated/td.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { Reader } from "../../../base/Reader.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { People } from "../../../people/People.ts";
import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import { senderId } from "../../../records/senderId.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ChatOutbox } from "../outbox/ChatOutbox.ts";
import { MessageSenderOption } from "../records/MessageSenderOption.ts";
import type { ConversationState } from "../state/ConversationState.ts";

type Options = readonly MessageSenderOption[];

/** What there was to choose from when the chat was open last: the field keeps room for it. */
const lastOptions = perAccount((_: TdAccount, _chatId: number) => ({
  all: undefined as Options | undefined,
}));
/** What there was in whichever group, for those that open for the first time. */
const anywhereKey = "postingIdentities";
const readSenders = Reader.list(
  Reader.fields({ sender: Reader.fields({ "@type": Reader.text }) }) as unknown as Reader<chatMessageSender>,
);

/** As whom the user may post here. */
export class PostingIdentities {
  /** What TDLib says is chosen. */
  private chosen: MessageSender | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly people: People,
    private readonly box: Pick<ChatOutbox, "chooseSender" | "chosenSender">,
  ) {
    state.messageSenders = lastOptions(td, state.chatId).all ?? this.expected();
  }

  /** Whoever may post as a channel in one public group may do so in all of them. */
  private expected(): Options {
    const group = this.people.group(this.state.chatId);
    const isPublic =
      group?.["@type"] === "supergroup" &&
      !group.is_channel &&
      (group.has_linked_chat || (group.usernames?.active_usernames.length ?? 0) > 0);
    const known = isPublic && readStored(this.td.preferences, anywhereKey, readSenders);
    return known ? known.map((entry) => this.option(entry)) : emptyList;
  }

  async load(): Promise<void> {
    const { state } = this;
    const ask = () => this.td.query({ "@type": "getChatAvailableMessageSenders", chat_id: state.chatId });
    const reply = await untilAnswered(ask, () => !state.isDisposed).catch(() => undefined);
    if (!reply) return;
    const options = reply.senders.map((entry) => this.option(entry));
    const { selectedMessageSender: old } = this.state;
    const wanted = this.chosen ?? old?.sender;
    this.state.messageSenders = options;
    lastOptions(this.td, state.chatId).all = options;
    if (options.length > 1) remember(this.td.preferences, anywhereKey, JSON.stringify(reply.senders));
    this.state.selectedMessageSender = find(options, wanted) ?? options[0];
    this.state.notifySoon();
  }

  /** TDLib tells as whom the user posts from now on. */
  note(told: MessageSender | undefined): void {
    // TDLib may just be speaking as somebody else, for what was sent before.
    const sender = this.box.chosenSender ?? told;
    this.chosen = sender;
    const option = find(this.state.messageSenders, sender);
    if (sender && !option) {
      if (this.state.isInitialLoadDone) void this.load();
      return;
    }
    this.state.selectedMessageSender = option ?? this.state.messageSenders[0];
    this.state.notifySoon();
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  async select(option: MessageSenderOption): Promise<void> {
    const { state } = this;
    const { sender } = option;
    const old = state.selectedMessageSender;
    state.selectedMessageSender = option;
    state.notifyListeners();
    try {
      await this.box.chooseSender(sender);
    } catch (error) {
      // A choice made meanwhile stays.
      if (state.selectedMessageSender === option) {
        state.selectedMessageSender = old;
        this.chosen = old?.sender;
      }
      state.notifyListeners();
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
