import type { TopicList } from "../../../channels/topics/TopicList.ts";
import type { ChatStore } from "../../../chats/store/ChatStore.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { HeaderLoader } from "../header/HeaderLoader.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { joinChat } from "./joinChat.ts";

/** Joining, leaving and muting. */
export class ChatMembership {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly chats: ChatStore,
    private readonly header: Pick<HeaderLoader, "showMute" | "showRights">,
    private readonly topics: TopicList | undefined,
  ) {}

  async join(): Promise<void> {
    const { state } = this;
    if (await joinChat(this.td, state.chatId))
      this.header.showRights({ "@type": "chatMemberStatusMember", member_until_date: 0 });
    else state.joinRequestSent = true;
    state.notifyListeners();
  }

  leave(): Promise<void> {
    return this.chats.partings.leave(this.state.chatId);
  }

  async toggleMute(): Promise<void> {
    const { state, topics } = this;
    if (topics && state.topicId !== undefined) return topics.setMuted(state.topicId, !state.isMuted);
    const show = () => {
      this.header.showMute();
      state.notifyListeners();
    };
    const told = this.chats.switches.setMuted(state.chatId, !state.isMuted);
    show();
    await told.finally(show);
  }
}
