import type { AppModels } from "../../models/AppModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";

/** Puts a translation below a message, by the service and into the language that the user chose. */
export async function showTranslation(
  model: ChatViewModel,
  { id, text, isPlaceholder, linkPreview }: ChatMessage,
  { translation, translator }: Pick<AppModels, "translation" | "translator">,
): Promise<void> {
  const { provider, targetLanguageCode: target } = translation;
  const parts = [isPlaceholder ? "" : text, linkPreview?.title, linkPreview?.description];
  const source = parts.filter((part) => part?.trim()).join("\n");
  if (!translation.enabled || source === "") return;
  if (provider === "tdlib") await model.translateMessage(id, target);
  else await model.translateMessageExternally(id, target, () => translator.translate(source));
}
