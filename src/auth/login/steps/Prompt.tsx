import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import text from "../../../theme/text.module.css";
import steps from "./steps.module.css";

/** There is one step at a time. What has the keyboard in it is described by this. */
export const promptId = "login-prompt";

/** What a login step wants, or where a code went. */
export function Prompt({ children }: { children: ReactNode }) {
  return (
    <p id={promptId} className={classNames(steps.prompt, text.footnote)}>
      {children}
    </p>
  );
}
