import { type ReactNode, type SyntheticEvent, useContext, useState } from "react";
import { AccountContext } from "../../../models/useAccount.ts";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import type { People } from "../../../people/People.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";
import { isWantedAllTheSame } from "../../links/isWantedAllTheSame.tsx";
import { leadsElsewhere } from "../../links/leadsElsewhere.ts";
import { isSelectingText } from "../copy/copyOnTap.ts";
import type { TextTarget } from "../segments/targetOfText.ts";

interface TextLinkProps {
  target: TextTarget;
  onCommand?: (command: string) => void;
  /** What it is in its message. */
  format?: string;
  className?: string;
  dir?: "ltr";
  children: ReactNode;
}

type Mentioned = Extract<TextTarget, { userId: number }>;

/** Whoever mentions somebody chooses the words, which may be another's "@name": a link to the real one. */
function otherName({ userId, name }: Mentioned, people: People): string | undefined {
  const own = people.person(userId)?.user.usernames?.active_usernames.map(telegramLink) ?? [];
  return own.every((link) => leadsElsewhere(link, name)) ? own[0] : undefined;
}

/**
 * Something in a text that can be tapped. It has no address of its own: the browser would follow that without
 * asking, and would drag the link where people mean to select its text.
 */
export function TextLink({ target, onCommand, format, className, dir, children }: TextLinkProps) {
  const navigator = useNavigator();
  const { links } = useModels();
  const people = useContext(AccountContext)?.people;
  /** Telegram is being asked where it leads. */
  const [isBusy, setBusy] = useState(false);
  const open = async (link: string, words: string) => {
    setBusy(true);
    await links.open(navigator, link, { words });
    setBusy(false);
  };
  const showPerson = async (person: Mentioned) => {
    const other = people && otherName(person, people);
    if (!other || (await isWantedAllTheSame(other))) void navigator.push("profile", person);
  };
  const follow = (event: SyntheticEvent) => {
    event.stopPropagation();
    // Else the same Enter would answer what the link asks.
    event.preventDefault();
    if ("command" in target) onCommand?.(target.command);
    else if ("link" in target) void open(target.link, target.text);
    else void showPerson(target);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <span
      role="link"
      tabIndex={0}
      dir={dir}
      data-format={format}
      aria-busy={isBusy || undefined}
      className={className}
      onClick={(event) => !isSelectingText(event.currentTarget) && follow(event)}
      onKeyDown={(event) => event.key === "Enter" && !event.repeat && follow(event)}
    >
      {children}
    </span>
  );
}
