import type { chatPermissions } from "../../../../protocol/generated/td.ts";
import type { ForumTopics } from "../../../channels/topics/ForumTopics.ts";
import { groupText } from "../../../l10n/groupText.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import type { People } from "../../../people/People.ts";
import { writingRights } from "../../../people/writingRights.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { nextTopic } from "./nextTopic.ts";

/** What a chat may take or not. */
export type PostedKind = keyof typeof rights;

const rights = {
  text: "can_send_basic_messages",
  photo: "can_send_photos",
  video: "can_send_videos",
  document: "can_send_documents",
  audio: "can_send_audios",
  voiceNote: "can_send_voice_notes",
  sticker: "can_send_other_messages",
  poll: "can_send_polls",
  checklist: "can_send_polls",
} as const satisfies Record<string, keyof chatPermissions>;

export const postedKinds = Object.keys(rights) as readonly PostedKind[];

/** Tells before the user has made something whether the chat takes it. */
export class PostingRights {
  constructor(
    private readonly state: ConversationState,
    private readonly people: People,
    private readonly topics: ForumTopics,
  ) {}

  /** The user has to wait between two messages. */
  get isSlow(): boolean {
    return this.people.isSlowed(this.state.chatId);
  }

  /** As `People.slowModeEnd`. */
  get slowModeEnd(): number {
    return this.people.slowModeEnd(this.state.chatId);
  }

  /** Why nothing may be sent that answers the message, or what the input field answers; undefined where something may. */
  hurdle(answered?: ChatMessage): TextKey | undefined {
    const { state, people, topics } = this;
    if (state.isTosRestricted) return groupText("chatRestrictedTelegramTosMessage", state.isChannel);
    return writingRights(people, state.chatId, { topic: nextTopic(state, topics, answered) }).hurdle;
  }

  allow(kind: PostedKind): boolean {
    const { state, people } = this;
    if (kind === "checklist" && (state.isSecret || state.isChannel)) return false;
    if (kind === "poll" && state.peerUserId !== undefined)
      return state.canSendMessages && !state.isSecret && (state.isBot || state.peerUserId === people.myId);
    return state.canSendMessages && (!state.permissions || state.permissions[rights[kind]] === true);
  }
}
