import type { AppModels } from "../../models/AppModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { translatedWords } from "./translatedWords.ts";

/** Puts a translation below a message, by the service and into the language that the user chose. */
export async function showTranslation(
  model: ChatViewModel,
  message: ChatMessage,
  { translation, translator }: Pick<AppModels, "translation" | "translator">,
): Promise<void> {
  const { provider, targetLanguageCode: target } = translation;
  if (!translation.enabled || translatedWords(message).text === "") return;
  if (provider === "tdlib") await model.translateMessage(message.id, target);
  else await model.translateMessageExternally(message.id, target, (text) => translator.translate(text));
}
