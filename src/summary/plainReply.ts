import { markdownText } from "../records/parse/text/markdownText.ts";

const thoughts = /^\s*(?:<think(?:ing)?>|\[think\])[\s\S]*?(?:<\/think(?:ing)?>|\[\/think\]|$)/i;
/** Some models are made to think, and only say when they are done. */
const endOfThoughts = /(?:^|\n)[ \t]*<\/think(?:ing)?>|<\|channel\|>final<\|message\|>/i;
const deepestMarks = 3;

/** What a language model says to the reader, without its thoughts and the marks of its formatting. */
export function plainReply(reply: string): string {
  const rest = reply.replace(thoughts, "");
  const end = endOfThoughts.exec(rest);
  const answer = end ? rest.slice(end.index + end[0].length) : rest;
  const lines = answer.split("\n").filter((line) => !/^\s*```/.test(line));
  return lines.map(plainLine).join("\n").trim();
}

function plainLine(line: string): string {
  let plain = line.replace(/^\s*#+\s+/, "");
  for (let depth = 0; depth < deepestMarks; depth++) plain = markdownText(plain)?.text ?? plain;
  return plain;
}
