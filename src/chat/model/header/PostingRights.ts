import type { chatPermissions } from "../../../../protocol/generated/td.ts";
import type { People } from "../../../people/People.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** What a chat may take or not, besides texts. */
export type PostedKind = "voiceNote" | "sticker" | "poll" | "checklist";

const rights: Readonly<Record<PostedKind, Exclude<keyof chatPermissions, "@type">>> = {
  voiceNote: "can_send_voice_notes",
  sticker: "can_send_other_messages",
  poll: "can_send_polls",
  checklist: "can_send_polls",
};

/** Tells before the user has made something whether the chat takes it. */
export class PostingRights {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly people: People,
  ) {}

  /** Members have to wait between two messages. */
  get isSlow(): boolean {
    const group = this.people.group(this.state.chatId);
    return group !== undefined && "is_slow_mode_enabled" in group && group.is_slow_mode_enabled;
  }

  async allow(kind: PostedKind): Promise<boolean> {
    const { state, people } = this;
    if (kind === "checklist" && (state.isSecret || state.isChannel)) return false;
    if (kind === "poll" && state.peerUserId !== undefined) {
      return !state.isSecret && (state.isBot || state.peerUserId === people.myId);
    }
    const status = people.group(state.chatId)?.status;
    if (!status) return true;
    switch (status["@type"]) {
      case "chatMemberStatusCreator":
      case "chatMemberStatusAdministrator":
        return true;
      case "chatMemberStatusMember":
        if (state.isChannel) return false;
        break;
      case "chatMemberStatusRestricted":
        if (!status.permissions[rights[kind]]) return false;
    }
    const chat = await this.td.ask({ "@type": "getChat", chat_id: state.chatId });
    return chat?.permissions[rights[kind]] ?? true;
  }
}
