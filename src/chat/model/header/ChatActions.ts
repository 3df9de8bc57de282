/*
 * Keeps what each sender is doing at the moment and words it as a single line. Updates enter
 * through `handle`, which changes the map, restarts the shared timer unless the action was
 * cancelled, and notifies the state. The line is worked out from the map whenever it is read, so
 * no finished text can go stale.
 */
import type { ChatAction, updateChatAction } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { People } from "../../../people/People.ts";
import { senderId } from "../../../records/senderId.ts";
import type { ConversationState } from "../state/ConversationState.ts";

type ActionName = ChatAction["@type"];
type TextKey = Parameters<typeof AppStrings.t>[0];

/**
 * In milliseconds, counted from the latest action of anybody.
 */
const lifetime = 6000;

const labels: Readonly<Partial<Record<ActionName, TextKey>>> = {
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
  private readonly current = new Map<number, ActionName>();
  private expiry: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly people: People,
  ) {
    // A timer still pending would otherwise clear the map and notify after the state's resources
    // are gone.
    state.resources.addCallback(() => clearTimeout(this.expiry));
  }

  get isEmpty(): boolean {
    return this.current.size === 0;
  }

  handle({ sender_id, action: { "@type": action } }: updateChatAction): void {
    const id = senderId(sender_id);
    // The timer keeps running for the others; if nobody is left, it merely clears an empty map.
    if (action === "chatActionCancel") this.current.delete(id);
    else {
      // A sender has one entry, so a new action replaces the one before.
      this.current.set(id, action);
      this.restartExpiry();
    }
    this.state.notifySoon();
  }

  /** The line under the title; empty when nobody does anything. */
  get text(): string {
    const [first] = this.current;
    if (!first) return "";
    const [sender, action] = first;
    // Several people count as typing only if all of them do: two who type and one who records give
    // the general wording with the number 3.
    const isTyping = [...this.current.values()].every((other) => other === "chatActionTyping");
    if (this.current.size > 1) {
      return AppStrings.t(isTyping ? "chatPeopleTyping" : "chatPeopleDoingAction", {
        value1: this.current.size,
      });
    }
    // An action without a label of its own reads as typing.
    const label = AppStrings.t(labels[action] ?? "chatTyping");
    // Outside groups the other side is obvious, so no name is looked up; a missing or blank name
    // leaves the bare label too.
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
