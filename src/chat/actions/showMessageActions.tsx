import { useEffect, useState } from "react";
import { useRunningWait } from "../../base/useRunningWait.ts";
import { useSelector } from "../../base/useSelector.ts";
import { showModal } from "../../components/overlay/Modal.ts";
import { listed } from "../../l10n/listed.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import type { MessageActionSource } from "../bubbles/BubbleInteractions.ts";
import type { AvailableReactions } from "../model/actions/availableReactions.ts";
import type { MessageAction } from "./MessageAction.ts";
import type { MessageActions } from "./MessageActions.ts";
import { MessageActionOverlay, type MessageChoice } from "./menu/MessageActionOverlay.tsx";

interface MessageActionsRequest {
  readonly actions: MessageActions;
  readonly message: ChatMessage;
  /** The picture under the pointer, of an album whose menu this is. */
  readonly pressed?: ChatMessage;
  /** As high as the message and as wide as its conversation, in window pixels. */
  readonly rect?: DOMRect;
  readonly source?: MessageActionSource;
  readonly canTranslate?: boolean;
}

/** Of an album, these mean the picture that was pressed. */
const aboutPicture: ReadonlySet<MessageAction> = new Set(["playMuted", "saveToDevice"]);

/** Opens a message's reactions and actions, and does what the user chooses. */
export async function showMessageActions(request: MessageActionsRequest): Promise<void> {
  const { actions, message } = request;
  const offered = await offer(request);
  if (!offered) return;
  const choice = await showModal<MessageChoice>(
    "free",
    (close) => <PresentActions request={request} first={offered} onClose={close} />,
    { role: "menu", label: labelOf(offered.message, actions) },
  );
  if (!choice) return;
  const isAboutPicture = "action" in choice && aboutPicture.has(choice.action);
  // It may have been edited, or sent, since the menu opened.
  const present = actions.present((isAboutPicture && request.pressed) || message);
  if ("action" in choice) await actions.perform(choice.action, present);
  else await actions.react(present, choice.reaction);
}

/** The reason why it wasn't sent stands above the actions. */
function labelOf(message: ChatMessage, actions: MessageActions): string {
  return listed(previewText(message), actions.failureOf(message));
}

/** What can be done with the message as it is now. */
async function offer(request: MessageActionsRequest) {
  const { actions, message, pressed, source = "normal", canTranslate = false } = request;
  const present = actions.present(message);
  const [offered, reactions] = await Promise.all([
    actions.offered(present, source, canTranslate, pressed),
    actions.reactionsTo(present),
  ]);
  return offered && { message: present, actions: offered, reactions };
}

interface PresentActionsProps {
  request: MessageActionsRequest;
  first: NonNullable<Awaited<ReturnType<typeof offer>>>;
  onClose: (choice?: MessageChoice) => void;
}

/** The menu changes when its message is sent, or refused, under the user's eyes. */
function PresentActions({ request, first, onClose }: PresentActionsProps) {
  const { actions, message, rect } = request;
  const [offered, setOffered] = useState(first);
  const present = useSelector(actions.vm, () => actions.present(message));
  const isOther =
    present.isSending !== offered.message.isSending || present.isFailed !== offered.message.isFailed;
  useEffect(() => {
    if (isOther) void offer(request).then((next) => next && setOffered(next));
  }, [isOther, request]);
  const { reactions } = offered;
  const note = actions.failureOf(offered.message);
  // It may tell how long to wait.
  useRunningWait(note === undefined ? 0 : 1);
  return (
    <MessageActionOverlay
      actions={offered.actions}
      note={note}
      canReact={!reactions || canReactWith(reactions)}
      reactions={reactions}
      given={present.reactions}
      rect={rect}
      onClose={onClose}
    />
  );
}

const canReactWith = ({ types, allowsCustom }: AvailableReactions) =>
  allowsCustom || types.some((type) => type["@type"] === "reactionTypeEmoji");
