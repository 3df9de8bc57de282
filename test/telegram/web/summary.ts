import { summaryReply } from "../../../simulator/services/summaryReply.ts";
import type { WebAnswer, WebRequest, WebService } from "./Web.ts";

interface Question {
  readonly model?: string;
  readonly messages?: readonly { readonly role: string; readonly content: string }[];
}

interface Habits {
  /** What the model says; without it, it picks the longest messages. */
  readonly says?: string;
  /** Who has another one is turned away. */
  readonly key?: string;
  /** Instead of an answer, for a status that isn't a success. */
  readonly refusal?: WebAnswer;
  /** It answers only then. */
  readonly after?: Promise<unknown>;
}

const failure = (status: number, message: string) => ({ status, body: { error: { message } } });

/** A chat-completions interface without a language model. Put one with other habits into `web.services.summary`. */
export const summaryService =
  ({ says, key, refusal, after }: Habits = {}): WebService =>
  async ({ method, path, headers, body }) => {
    if (method !== "POST" || path !== "/v1/chat/completions") return { status: 404 };
    if (key && headers.authorization !== `Bearer ${key}`) return failure(401, "Incorrect API key provided");
    if (headers["content-type"] !== "application/json") return failure(415, "Unsupported media type");
    const { model, messages } = JSON.parse(body) as Question;
    if (!model || !messages?.length) return failure(400, "You must provide a model and messages");
    await after;
    if (refusal) return refusal;
    const content = says ?? summaryReply(messages.map((message) => message.content).join("\n"));
    const choice = { index: 0, message: { role: "assistant", content }, finish_reason: "stop" };
    return { body: { object: "chat.completion", model, choices: [choice] } };
  };

export const summary = summaryService();

/** The chat's messages as the service was sent them. */
export function sentLines({ body }: WebRequest): string[] {
  const { messages = [] } = JSON.parse(body) as Question;
  const text = messages.at(-1)?.content ?? "";
  return text.slice(text.indexOf("\nMessages:\n") + "\nMessages:\n".length).split("\n");
}
