import { type ReactNode, type SyntheticEvent, useState } from "react";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { isSelectingText } from "../copyOnTap.ts";
import type { TextTarget } from "../segments/targetOfText.ts";

interface TextLinkProps {
  target: TextTarget;
  onCommand?: (command: string) => void;
  className?: string;
  children: ReactNode;
}

/**
 * Something in a text that can be tapped. It has no address of its own: the browser would follow that without
 * asking, and would drag the link where people mean to select its text.
 */
export function TextLink({ target, onCommand, className, children }: TextLinkProps) {
  const navigator = useNavigator();
  const { links } = useModels();
  /** Telegram is being asked where it leads. */
  const [isBusy, setBusy] = useState(false);
  const open = async (link: string, words: string) => {
    setBusy(true);
    await links.open(navigator, link, { words });
    setBusy(false);
  };
  const follow = (event: SyntheticEvent) => {
    event.stopPropagation();
    // Else the same Enter would answer what the link asks.
    event.preventDefault();
    if ("command" in target) onCommand?.(target.command);
    else if ("link" in target) void open(target.link, target.text);
    else void navigator.push("profile", target);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <span
      role="link"
      tabIndex={0}
      aria-busy={isBusy || undefined}
      className={className}
      onClick={(event) => !isSelectingText(event.currentTarget) && follow(event)}
      onKeyDown={(event) => event.key === "Enter" && !event.repeat && follow(event)}
    >
      {children}
    </span>
  );
}
