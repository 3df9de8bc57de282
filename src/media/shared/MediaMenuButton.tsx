import { useRef } from "react";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { useMediaActions } from "./useMediaActions.ts";

interface MediaMenuButtonProps {
  message: ChatMessage;
  size?: number;
  target?: number;
  color?: string;
  className?: string;
}

export function MediaMenuButton({ message, ...rest }: MediaMenuButtonProps) {
  const { l10n } = useL10n();
  const { showMenu } = useMediaActions();
  const button = useRef<HTMLButtonElement>(null);
  return (
    <IconButton
      ref={button}
      icon="moreVertical"
      label={l10n("momentsMore")}
      aria-haspopup="menu"
      onTap={() => showMenu(message, button.current!)}
      {...rest}
    />
  );
}
