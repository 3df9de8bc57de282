import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Both sides must be there before anybody can write in a secret chat. */
export function applySecretChat(state: ConversationState, secretChat: TdObject): void {
  state.secretChatState = TdJson.str(TdJson.obj(secretChat, "state"), "@type");
  const pending = AppStrings.t("secretChatPending");
  const closed = AppStrings.t("secretChatClosed");
  switch (state.secretChatState) {
    case "secretChatStatePending":
    case "secretChatStateClosed":
      state.canSendMessages = false;
      state.composerNotice = state.secretChatState === "secretChatStatePending" ? pending : closed;
      state.statusText = state.composerNotice;
      break;
    case "secretChatStateReady":
      state.canSendMessages = state.canSendBasicMessages;
      if (state.composerNotice === pending || state.composerNotice === closed) state.composerNotice = "";
  }
}
