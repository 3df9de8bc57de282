import type { MessageContent } from "../../../../protocol/generated/td.ts";

/** A content of which only what is being sent is known; the parsers take neutral values for the rest. */
export function expectedContent(type: string, known: object = {}): MessageContent {
  return { "@type": type, ...known } as MessageContent;
}
