import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { People } from "../../../people/People.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ConversationState } from "../state/ConversationState.ts";

type TextKey = Parameters<typeof AppStrings.t>[0];

const lifetime = 6000;

const labels: Readonly<Record<string, TextKey>> = {
  chatActionRecordingVideo: "chatActionRecordingVideo",
  chatActionUploadingVideo: "chatActionUploadingVideo",
  chatActionRecordingVoiceNote: "chatActionRecordingVoice",
  chatActionUploadingVoiceNote: "chatActionUploadingVoice",
  chatActionUploadingPhoto: "chatActionUploadingPhoto",
  chatActionUploadingDocument: "chatActionUploadingFile",
  chatActionChoosingSticker: "chatActionChoosingSticker",
  chatActionChoosingLocation: "chatActionChoosingLocation",
  chatActionChoosingContact: "chatActionChoosingContact",
  chatActionStartPlayingGame: "chatActionPlayingGame",
  chatActionRecordingVideoNote: "chatActionRecordingVideoNote",
  chatActionUploadingVideoNote: "chatActionUploadingVideoNote",
  chatActionWatchingAnimations: "chatActionWatchingAnimations",
};

/** Who types, records or uploads right now. */
export class ChatActions {
  /** TDLib's name of the action, by sender. */
  private readonly current = new Map<number, string>();
  private expiry: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly people: People,
  ) {
    state.resources.addCallback(() => clearTimeout(this.expiry));
  }

  get isEmpty(): boolean {
    return this.current.size === 0;
  }

  handle(update: TdObject): void {
    const sender = TdJson.obj(update, "sender_id") ?? {};
    const id = TdJson.integer(sender, "user_id") ?? TdJson.integer(sender, "chat_id");
    if (id === undefined) return;
    const action = TdJson.obj(update, "action")?.["@type"] ?? "chatActionTyping";
    if (action === "chatActionCancel") this.current.delete(id);
    else {
      this.current.set(id, String(action));
      this.restartExpiry();
    }
    this.state.notifySoon();
  }

  /** The line under the title; empty when nobody does anything. */
  get text(): string {
    const [first] = this.current;
    if (!first) return "";
    const [sender, action] = first;
    const isTyping = [...this.current.values()].every((other) => other === "chatActionTyping");
    if (this.current.size > 1) {
      return AppStrings.t(isTyping ? "chatPeopleTyping" : "chatPeopleDoingAction", {
        value1: this.current.size,
      });
    }
    const label = AppStrings.t(labels[action] ?? "chatTyping");
    const name = this.state.isGroup ? this.people.party(sender)?.name.trim() : "";
    if (!name) return label;
    return isTyping
      ? AppStrings.t("chatUserTyping", { value1: name })
      : AppStrings.t("chatUserDoingAction", { value1: name, value2: label });
  }

  /** One timer for all: any new action keeps the others for as long. */
  private restartExpiry(): void {
    clearTimeout(this.expiry);
    this.expiry = setTimeout(() => {
      this.current.clear();
      this.state.notifySoon();
    }, lifetime);
  }
}
