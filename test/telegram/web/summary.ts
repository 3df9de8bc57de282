import { summaryReply } from "../../../simulator/services/summaryReply.ts";
import type { WebService } from "./Web.ts";

interface Question {
  readonly model: string;
  readonly messages: readonly { readonly role: string; readonly content: string }[];
}

/** A chat-completions interface without a language model. */
export const summary: WebService = ({ method, path, body }) => {
  if (method !== "POST" || path !== "/v1/chat/completions") return { status: 404 };
  const { messages } = JSON.parse(body) as Question;
  const content = summaryReply(messages.map((message) => message.content).join("\n"));
  return { body: { choices: [{ message: { role: "assistant", content } }] } };
};
