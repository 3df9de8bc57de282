import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const forever = 2_147_483_647;

/** Joining, leaving and muting. */
export class ChatMembership {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  async join(): Promise<void> {
    const { state } = this;
    const reply = await this.td.query({ "@type": "joinChat", chat_id: state.chatId });
    switch (reply["@type"]) {
      case "chatJoinResultDeclined":
        throw new TdError(0, "The request to join was declined");
      case "chatJoinResultRequestSent":
      case "chatJoinResultGuardBotApprovalRequired":
        state.joinRequestSent = true;
        break;
      default:
        state.isMember = true;
        state.canJoin = false;
        state.canSendMessages = !state.isChannel && state.canSendBasicMessages;
        if (state.isChannel) state.composerNotice = AppStrings.t("chatAdminsOnlyPosting");
    }
    state.notifyListeners();
  }

  async leave(): Promise<void> {
    await this.td.query({ "@type": "leaveChat", chat_id: this.state.chatId });
  }

  async toggleMute(): Promise<void> {
    const { state } = this;
    const isMuted = !state.isMuted;
    const show = (value: boolean) => {
      state.isMuted = value;
      state.notifyListeners();
    };
    show(isMuted);
    try {
      const chat = await this.td.query({ "@type": "getChat", chat_id: state.chatId });
      await this.td.query({
        "@type": "setChatNotificationSettings",
        chat_id: state.chatId,
        notification_settings: {
          ...TdJson.obj(chat, "notification_settings"),
          "@type": "chatNotificationSettings",
          use_default_mute_for: false,
          mute_for: isMuted ? forever : 0,
        },
      });
    } catch (error) {
      show(!isMuted);
      throw error;
    }
  }
}
