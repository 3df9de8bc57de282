import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { MessageWindow } from "../state/MessageWindow.ts";
import { Translations } from "./Translations.ts";

it("doesn't take a long post in the reader's own language for a translation, though only its beginning is here", async () => {
  const window = new MessageWindow();
  window.put(ChatMessage.create({ id: 5, chatId: 1, text: "The beginning", isPart: true }));
  const text = { "@type": "richTextPlain", text: "The beginning and the end" };
  const whole = { "@type": "richMessage", blocks: [{ "@type": "pageBlockParagraph", text }], is_full: true };
  const td = { query: async () => whole } as unknown as TdAccount;
  const translations = new Translations({ window, notifyListeners() {} } as unknown as ConversationState, td);
  const same = async (words: string) => words;
  await expect(translations.byOthers(5, "en", same, true)).rejects.toThrow("nothing to translate");
  expect(window.get(5)!.translationText).toBeUndefined();
});
