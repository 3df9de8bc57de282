import { ComposerArea } from "../composer/area/ComposerArea.tsx";
import { JoinScreenBody } from "../composer/area/JoinScreenBody.tsx";
import { RestrictedChatOverlay } from "../composer/area/RestrictedChatOverlay.tsx";
import { useChatScreen } from "./ChatScreen.ts";

export function ComposerPlace() {
  return <ComposerArea vm={useChatScreen().model} />;
}

export function JoinPlace() {
  return <JoinScreenBody vm={useChatScreen().model} />;
}

export function RestrictionPlace() {
  const { model, close } = useChatScreen();
  return <RestrictedChatOverlay vm={model} onClose={close} />;
}
