/*
 * Runs `showTranslation` over albums whose captions decide, message by message, whether the
 * stubbed translator succeeds, has nothing to translate or fails.
 */
import { expect, it } from "vitest";
import type { AppModels } from "../../models/AppModels.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { NothingToTranslate } from "../model/actions/Translations.ts";
import { showTranslation } from "./showTranslation.ts";

const models = { translation: { enabled: true, provider: "tdlib", targetLanguageCode: "de" } };

// In the first album one of two worded messages is refused, which is let pass. In the second both
// are, so the refusal comes through.
it.each([
  [["Our garden", "Marseille", ""], undefined],
  [["Marseille", "2026", ""], NothingToTranslate],
  [["Our garden", "Marseille", "lost"], /offline/],
])("tells of an album with the captions %j what couldn't be translated: %s", async (captions, refusal) => {
  const translateMessage = async (id: number) => {
    if (captions[id] === "lost") throw new Error("offline");
    if (captions[id] !== "Our garden") throw new NothingToTranslate();
  };
  // The id is the caption's index, by which the stub finds the caption again.
  const album = captions.map((text, id) => ChatMessage.create({ id, text }));
  const model = { translateMessage, translateMessageExternally: translateMessage };
  const showing = showTranslation(model, album, models as AppModels);
  await (refusal ? expect(showing).rejects.toThrow(refusal) : showing);
});
