import type { AppModels } from "../../models/AppModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { NothingToTranslate } from "../model/actions/Translations.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { translatedWords } from "./translatedWords.ts";

/** Puts translations below messages that stand together, by the service and into the language that the user chose. */
export async function showTranslation(
  model: Pick<ChatViewModel, "translateMessage" | "translateMessageExternally">,
  messages: readonly ChatMessage[],
  { translation, translator }: Pick<AppModels, "translation" | "translator">,
): Promise<void> {
  const { enabled, provider, targetLanguageCode: target } = translation;
  const worded = messages.filter((message) => enabled && translatedWords(message).text !== "");
  const answers = await Promise.allSettled(
    worded.map(({ id }) =>
      provider === "tdlib"
        ? model.translateMessage(id, target)
        : model.translateMessageExternally(id, target, (text) => translator.translate(text)),
    ),
  );
  const refusals = answers.flatMap((answer) => (answer.status === "rejected" ? [answer.reason] : []));
  // Beside others, a name or a date may stay as it is.
  const isExpected = (error: unknown) =>
    error instanceof NothingToTranslate && refusals.length < worded.length;
  for (const refusal of refusals) if (!isExpected(refusal)) throw refusal;
}
