import type { chatPermissions } from "../../../../protocol/generated/td.ts";
import type { People } from "../../../people/People.ts";
import type { ConversationState } from "../state/ConversationState.ts";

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
  ) {}

  /** Members have to wait between two messages. */
  get isSlow(): boolean {
    const group = this.people.group(this.state.chatId);
    return group !== undefined && "is_slow_mode_enabled" in group && group.is_slow_mode_enabled;
  }

  allow(kind: PostedKind): boolean {
    const { state, people } = this;
    if (kind === "checklist" && (state.isSecret || state.isChannel)) return false;
    if (kind === "poll" && state.peerUserId !== undefined)
      return !state.isSecret && (state.isBot || state.peerUserId === people.myId);
    return state.canSendMessages && (!state.permissions || state.permissions[rights[kind]] === true);
  }
}
