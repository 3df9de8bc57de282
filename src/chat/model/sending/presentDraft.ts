import type { draftMessage } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** The draft of a chat, or of one topic; TDLib asks the server for the latter, so that it may never answer. */
export async function presentDraft(
  td: TdAccount,
  chat_id: number,
  forum_topic_id?: number,
): Promise<draftMessage | undefined> {
  const holder =
    forum_topic_id === undefined
      ? await td.query({ "@type": "getChat", chat_id })
      : await td.query({ "@type": "getForumTopic", chat_id, forum_topic_id });
  return holder.draft_message;
}
