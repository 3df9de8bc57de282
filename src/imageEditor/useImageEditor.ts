import { useContext, useEffect, useState } from "react";
import type { PageEntry } from "../navigation/Navigator.ts";
import { PageContext, useNavigator } from "../navigation/usePage.ts";
import { ImageEditor } from "./ImageEditor.ts";

const editors = new WeakMap<PageEntry, ImageEditor>();

/**
 * The editor of the page around the view. It lives as long as the page, not the view: a window that gets another
 * layout draws its pages anew, and nobody wants to lose a drawing to that.
 */
export function useImageEditor(path: string, isAvatar: boolean): ImageEditor {
  const navigator = useNavigator();
  const entry = useContext(PageContext)!;
  const [editor] = useState(() => {
    const known = editors.get(entry);
    if (known) return known;
    const made = new ImageEditor(path, isAvatar);
    editors.set(entry, made);
    return made;
  });
  useEffect(
    () => () => {
      if (!navigator.entries.includes(entry)) editor.dispose();
    },
    [navigator, entry, editor],
  );
  return editor;
}
