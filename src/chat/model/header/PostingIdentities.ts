import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { Profiles } from "../details/Profiles.ts";
import { MessageSenderOption } from "../records/MessageSenderOption.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** As whom the user may post here. */
export class PostingIdentities {
  /** What TDLib says is chosen. */
  private chosen: TdObject | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly requests: ChatRequests,
    private readonly profiles: Profiles,
  ) {}

  async load(): Promise<void> {
    const reply = await this.requests.ask({
      "@type": "getChatAvailableMessageSenders",
      chat_id: this.state.chatId,
    });
    if (!reply) return;
    const entries = await Promise.all(
      (TdJson.objects(reply, "senders") ?? []).map((entry) => this.option(entry)),
    );
    const options = entries.filter((option) => option !== undefined);
    const { selectedMessageSender: old } = this.state;
    const wanted = this.chosen ?? old?.sender;
    this.state.messageSenders = options;
    this.state.selectedMessageSender = find(options, wanted) ?? options[0];
    this.state.notifySoon();
  }

  /** TDLib tells as whom the user posts from now on. */
  note(sender: TdObject | undefined): void {
    this.chosen = sender;
    const option = find(this.state.messageSenders, sender);
    if (sender && !option) {
      if (this.state.isInitialLoadDone) void this.load();
      return;
    }
    this.state.selectedMessageSender = option;
    this.state.notifySoon();
  }

  async select(option: MessageSenderOption): Promise<boolean> {
    const old = this.state.selectedMessageSender;
    this.state.selectedMessageSender = option;
    this.state.notifyListeners();
    try {
      await this.requests.query({
        "@type": "setChatMessageSender",
        chat_id: this.state.chatId,
        message_sender_id: option.sender,
      });
      return true;
    } catch {
      // A choice made meanwhile stays.
      if (this.state.selectedMessageSender === option) this.state.selectedMessageSender = old;
      this.state.notifyListeners();
      return false;
    }
  }

  private async option(entry: TdObject): Promise<MessageSenderOption | undefined> {
    const sender = TdJson.obj(entry, "sender") as MessageSenderOption["sender"] | undefined;
    if (!sender) return undefined;
    const id = sender["@type"] === "messageSenderUser" ? sender.user_id : sender.chat_id;
    const profile = await this.profiles.load(id);
    const fallback = id > 0 ? this.state.meName : AppStrings.t("tabChannels");
    return {
      sender,
      id,
      title: profile.isKnown ? profile.name : fallback,
      photo: profile.photo ?? (profile.isKnown || id <= 0 ? undefined : this.state.mePhoto),
      needsPremium: TdJson.boolean(entry, "needs_premium") ?? false,
    };
  }
}

function find(
  options: readonly MessageSenderOption[],
  sender: TdObject | undefined,
): MessageSenderOption | undefined {
  return sender && options.find((option) => MessageSenderOption.sameSender(option, sender));
}
