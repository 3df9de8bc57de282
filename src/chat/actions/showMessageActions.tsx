import { showModal } from "../../components/overlay/Modal.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageActionSource } from "../bubbles/BubbleInteractions.ts";
import type { MessageActions } from "./MessageActions.ts";
import { MessageActionOverlay, type MessageChoice } from "./menu/MessageActionOverlay.tsx";

interface MessageActionsRequest {
  readonly actions: MessageActions;
  readonly message: ChatMessage;
  /** As high as the message and as wide as its conversation, in window pixels. */
  readonly rect?: DOMRect;
  readonly source?: MessageActionSource;
  readonly canTranslate?: boolean;
}

/** Opens a message's reactions and actions, and does what the user chooses. */
export async function showMessageActions(request: MessageActionsRequest): Promise<void> {
  const { actions, message, rect, source = "normal", canTranslate = false } = request;
  const offered = await actions.offered(message, source, canTranslate);
  if (!offered) return;
  const choice = await showModal<MessageChoice>(
    "free",
    (close) => (
      <MessageActionOverlay
        actions={offered}
        note={actions.failureOf(message)}
        canReact={!message.isCall && !message.isFailed && !message.isSending}
        rect={rect}
        onClose={close}
      />
    ),
    { role: "menu" },
  );
  if (!choice) return;
  // It may have been edited, or sent, since the menu opened.
  const present = actions.present(message);
  if ("action" in choice) await actions.perform(choice.action, present);
  else await actions.react(present, choice.reaction);
}
