import { expect, it } from "vitest";
import { TdError } from "../tdlib/TdError.ts";
import { ExplainedError } from "./ExplainedError.ts";
import { failureText } from "./failureText.ts";

const refusal = new TdError(400, "The answer is no");

it.each([
  ["what stands for the reason", refusal, "chatSaveFailed", "Save failed: The answer is no"],
  [
    "a text without room for it",
    refusal,
    "secretChatFailed",
    "Could not start secret chat: The answer is no",
  ],
  ["no reason", new TdError(400, ""), "chatSaveFailed", "Save failed"],
  ["no text of its own", refusal, undefined, "Action failed: The answer is no"],
  ["an error that says it all", new ExplainedError("Too large"), undefined, "Too large"],
] as const)("%s", (_what, error, key, text) => {
  expect(failureText(error, key)).toBe(text);
});
