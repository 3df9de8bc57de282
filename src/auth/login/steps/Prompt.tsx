import { createContext, type ReactNode, useContext, useState } from "react";
import { createPortal } from "react-dom";
import { classNames } from "../../../base/classNames.ts";
import text from "../../../theme/text.module.css";
import steps from "./steps.module.css";

const PromptPlace = createContext<HTMLElement | null>(null);

/** Above the login steps. It stays while they come and go, so that screen readers hear what each one wants. */
export function WithPrompt({ children }: { children: ReactNode }) {
  const [place, setPlace] = useState<HTMLElement | null>(null);
  return (
    <>
      <div ref={setPlace} className={steps.place} aria-live="polite" />
      <PromptPlace value={place}>{children}</PromptPlace>
    </>
  );
}

/** What a login step wants, or where a code went. */
export function Prompt({ children }: { children: ReactNode }) {
  const place = useContext(PromptPlace);
  return place && createPortal(<p className={classNames(steps.prompt, text.footnote)}>{children}</p>, place);
}
