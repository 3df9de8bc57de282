/*
 * Renders three lines under a single bold entity and checks that each gets its own div with
 * dir="auto".
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, it } from "vitest";
import { FormattedTextView } from "./FormattedTextView.tsx";

it("each line runs in its own direction, also within one piece of formatting", () => {
  const text = "مرحبا\n\nSee you (at six)";
  const entities = [{ type: "textEntityTypeBold", offset: 0, length: text.length }];
  const html = renderToStaticMarkup(<FormattedTextView text={text} entities={entities} end="04:30" />);
  // Markup before the first such div makes a piece of its own, so just the last three are
  // compared.
  const lines = html.split(/<div dir="auto"[^>]*>/).map((line) => line.replace(/<[^>]*>/g, ""));
  expect(lines.slice(-3)).toEqual(["مرحبا", "", "See you (at six)04:30"]);
});
