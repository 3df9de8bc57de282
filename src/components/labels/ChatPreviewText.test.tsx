/*
 * Renders the preview line to static markup and compares it as plain text. The cases cover line
 * breaks, an empty sender, and a badge that is red by itself but not behind a draft's lead.
 */
import type { ReactNode } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, it } from "vitest";
import { ChatPreviewText } from "./ChatPreviewText.tsx";

/** The line's text, with what is red in braces. */
function line(view: ReactNode): string {
  // The order matters: the braces go in while the class names are still there, before the last
  // step strips all tags.
  return (
    renderToStaticMarkup(view)
      // The look keeps the parts apart.
      .replaceAll("</span><span", "</span> <span")
      .replace(/<span[^>]* class="[^"]*red[^"]*">(.*?)<\/span>/g, "{$1}")
      .replace(/<[^>]*>/g, "")
  );
}

it.each([
  [<ChatPreviewText key="" sender="Mina" preview={"two\nlines"} />, "Mina: two lines"],
  [<ChatPreviewText key="" sender="" preview="alone" />, "alone"],
  [<ChatPreviewText key="" preview="commonUiMentionMeBadge look" />, "{[@me] look}"],
  [
    <ChatPreviewText key="" sender="Mina" isDraft preview="commonUiMentionMeBadge look" />,
    "{[Draft]} [@me] look",
  ],
])("draws a chat's last message as %#", (view, expected) => {
  expect(line(view)).toBe(expected);
});
