import { reportError } from "../../../base/reportError.ts";
import { watchTexts } from "../../../l10n/watchTexts.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { Transcript } from "./Transcript.ts";

const mostPerRequest = 100;

/** What the program itself says in place of messages stays in the language that the user reads. */
export function followTexts(state: ConversationState, td: TdAccount, transcript: Transcript): void {
  const renew = async () => {
    const ids = state.window.all
      .filter((message) => (message.isService || message.isPlaceholder) && ChatMessage.isSent(message))
      .map(({ id }) => id);
    for (let start = 0; start < ids.length; start += mostPerRequest) {
      const message_ids = ids.slice(start, start + mostPerRequest);
      const page = await td.query({ "@type": "getMessages", chat_id: state.chatId, message_ids });
      if (state.isDisposed) return;
      // Meanwhile the user may have gone to another part of the chat.
      void transcript.merge(TDParse.messages(page).filter(({ id }) => state.window.get(id)));
      state.notifyListeners();
    }
  };
  state.resources.add(watchTexts(() => void renew().catch(reportError)));
}
