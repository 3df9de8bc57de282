import { isSecretChat } from "../../../tdlib/isSecretChat.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { outboxMemory } from "../outbox/outboxMemory.ts";
import type { FormContents, ListContent } from "./FormContents.ts";
import { unfinishedForm, unfinishedPlaces } from "./UnfinishedForm.ts";

const wordsOfList = ({ heading, entries }: ListContent) => [heading, ...entries].join("\n");

/** The user's own words in each form that has some. */
const wordsOf: { readonly [K in keyof FormContents]?: (content: FormContents[K], chatId: number) => string } =
  {
    // Their other devices have Telegram's drafts, but nothing of secret chats.
    message: ({ text, isTold }, chatId) => (isTold && !isSecretChat(chatId) ? "" : text.text),
    edit: ({ text }) => text.text,
    comment: ({ text }) => text,
    post: ({ text }) => text,
    poll: wordsOfList,
    checklist: wordsOfList,
    media: (albums) => albums.map(({ caption }) => caption).join("\n"),
  };

/** What the user wrote and nobody else may have, finished or not. It is on the disk alone, and goes with the account. */
export function unsentWords(td: TdAccount): readonly string[] {
  const sent = outboxMemory.chatsOf(td).flatMap((chatId) => {
    const { entries = [], edits = [] } = outboxMemory.get(td, chatId) ?? {};
    const parts = entries.flatMap((entry) => entry.parts).filter(({ takenBackAt }) => !takenBackAt);
    return [...parts, ...edits].map(({ content }) => textsIn(content).join("\n"));
  });
  const kinds = Object.keys(wordsOf) as (keyof FormContents)[];
  const unfinished = kinds.flatMap((kind) =>
    unfinishedPlaces(td, kind).map((place) => {
      const { content } = unfinishedForm(td, kind, place);
      return (wordsOf[kind] as (content: unknown, chatId: number) => string)(content, place.chatId);
    }),
  );
  return [...sent, ...unfinished].filter((text) => text.trim() !== "");
}

/** All that can be read in a message, such as a caption, or a question and its answers. */
function textsIn(part: unknown): readonly string[] {
  if (!(part instanceof Object)) return [];
  const { "@type": type, text } = part as { readonly "@type"?: string; readonly text?: string };
  return type === "formattedText" ? [text ?? ""] : Object.values(part).flatMap(textsIn);
}
