import type { ReactNode, SyntheticEvent } from "react";
import type { Navigator } from "../../../navigation/Navigator.ts";
import { useNavigator } from "../../../navigation/NavigatorView.tsx";
import { openLink } from "../../links/openLink.ts";
import { isSelectingText } from "../copyText.ts";
import type { TextTarget } from "../segments/targetOf.ts";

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
  const follow = (event: SyntheticEvent) => {
    event.stopPropagation();
    if ("command" in target) onCommand?.(target.command);
    else openTarget(navigator, target);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <span
      role="link"
      tabIndex={0}
      className={className}
      onClick={(event) => !isSelectingText(event.currentTarget) && follow(event)}
      onKeyDown={(event) => event.key === "Enter" && follow(event)}
    >
      {children}
    </span>
  );
}

function openTarget(navigator: Navigator, target: Exclude<TextTarget, { command: string }>): void {
  if ("link" in target) void openLink(navigator, target.link);
  else void navigator.push("profile", target);
}
