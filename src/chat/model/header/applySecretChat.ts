import type { secretChat } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Both sides must be there before anybody can write in a secret chat. */
export function applySecretChat(
  state: ConversationState,
  { state: { "@type": secretChatState } }: secretChat,
): void {
  state.secretChatState = secretChatState;
  const pending = AppStrings.t("secretChatPending");
  const closed = AppStrings.t("secretChatClosed");
  switch (secretChatState) {
    case "secretChatStatePending":
    case "secretChatStateClosed":
      state.canSendMessages = false;
      state.composerNotice = secretChatState === "secretChatStatePending" ? pending : closed;
      state.statusText = state.composerNotice;
      break;
    case "secretChatStateReady":
      state.canSendMessages = state.memberPermissions?.can_send_basic_messages ?? true;
      if (state.composerNotice === pending || state.composerNotice === closed) state.composerNotice = "";
  }
}
