/*
 * Defines the glossaries as ordinary pack options, with their terms in a separate map under the
 * same ids. The controller loads the base pack's strings for them and uses the map to tell them
 * from Telegram's packs.
 */
import { TelegramLanguagePackOption } from "./TelegramLanguagePackOption.ts";

/**
 * From the program's own text keys, not Telegram's, to the wording.
 */
type Glossary = Readonly<Record<string, string>>;

const simplified: Glossary = {
  messageActionSetTodo: "置顶",
  messageActionUnsetTodo: "取消置顶",
  chatTodoSetSuccess: "已置顶",
  chatTodoUnsetSuccess: "已取消置顶",
  chatInfoPinnedHighlights: "置顶消息",
  pinnedMessagesEmpty: "暂无置顶消息",
  topicChatPinnedPrefix: "置顶 | ",
};

const traditional: Glossary = {
  messageActionSetTodo: "置頂",
  messageActionUnsetTodo: "取消置頂",
  chatTodoSetSuccess: "已置頂",
  chatTodoUnsetSuccess: "已取消置頂",
  chatInfoPinnedHighlights: "置頂訊息",
  pinnedMessagesEmpty: "暫無置頂訊息",
  topicChatPinnedPrefix: "置頂 | ",
};

/** Telegram's Chinese packs with the program's own terms for a few texts. */
export const glossaryPacks: readonly TelegramLanguagePackOption[] = [
  glossaryPack("tovrel-zh-hans-glossary", "zh-hans", "简体中文（Zelk 术语）"),
  glossaryPack("tovrel-zh-hant-glossary", "zh-hant", "繁體中文（Zelk 術語）"),
];

/**
 * The ids must match those in `glossaryPacks`; otherwise the controller would request a glossary
 * from Telegram like any other pack.
 */
export const glossaries: ReadonlyMap<string, Glossary> = new Map([
  ["tovrel-zh-hans-glossary", simplified],
  ["tovrel-zh-hant-glossary", traditional],
]);

/**
 * The controller puts these options first without sorting them, so `isOfficial` doesn't affect
 * their place.
 */
function glossaryPack(id: string, baseLanguagePackId: string, nativeName: string) {
  return new TelegramLanguagePackOption({
    id,
    baseLanguagePackId,
    name: "Zelk Glossary",
    nativeName,
    pluralCode: "zh",
    isOfficial: false,
    isBeta: false,
  });
}
