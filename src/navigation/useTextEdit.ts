import { useRef } from "react";
import type { Pages } from "./Pages.ts";
import { useNavigator } from "./usePage.ts";

type Input = Pages["editField"]["input"];

/**
 * Lets the user change a text on a page of its own. What couldn't be saved is there again when they come back to it:
 * `save` resolves with false then.
 */
export function useTextEdit(): (input: Input, save: (text: string) => Promise<boolean>) => Promise<void> {
  const navigator = useNavigator();
  const refused = useRef(new Map<string, string>());
  return async (input, save) => {
    const text = refused.current.get(input.title) ?? input.text;
    refused.current.delete(input.title);
    const edited = await navigator.push("editField", { ...input, text });
    if (edited === undefined || edited === input.text) return;
    if (!(await save(edited))) refused.current.set(input.title, edited);
  };
}
