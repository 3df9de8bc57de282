import { TDParse } from "../../records/TDParse.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { ConversationParts } from "./ConversationParts.ts";
import { inTime } from "./history/inTime.ts";
import { loadLengthLimits } from "./sending/loadLengthLimits.ts";
import type { ConversationState } from "./state/ConversationState.ts";
import { UnfinishedComments } from "./writing/UnfinishedComments.ts";

/** The topics of a forum are only at Telegram, and what is in it may be here. */
const topicPatience = 400;

/** Loads a chat: first itself, which is quick, then history beside all that stands around it. */
export async function openConversation(
  state: ConversationState,
  {
    account,
    header,
    transcript,
    history,
    reading,
    identities,
    pinned,
    topics,
    openTopic,
    modes,
    editing,
    outbox,
    td,
  }: ConversationParts,
  messageId: number | undefined,
  openAtLatest: boolean,
): Promise<void> {
  const loading = header.loadChat();
  // Somebody may only pass by.
  await Promise.resolve();
  if (!state.isDisposed) history.prepare(account.chats.find(state.chatId), messageId, openAtLatest);
  const chat = await loading;
  let loadingTopics: Promise<void> | undefined;
  if (openTopic) await openTopic.open();
  // Where a forum as a whole goes on depends on what was read in its topics.
  else if (chat?.unread_count && state.isForum && !state.isFeed && !openAtLatest && !state.isDisposed) {
    const list = topics.of(state.chatId);
    if (!list.isComplete) {
      loadingTopics = list.load();
      await inTime(list.whenBegun(), topicPatience);
    }
  }
  // Somebody looks through several chats and has gone on.
  if (state.isDisposed) return;
  void new UnfinishedComments(account, state.chatId).releaseLost();
  if (!state.isFeed) void modes.resume().then(() => editing.resume());
  void loadLengthLimits(state, td);
  if (chat) {
    const last = TdJson.obj(chat, "last_message");
    if (!openTopic) transcript.noteLatest(last && TDParse.message(last));
    else if (last) transcript.newestIdInChat = Math.max(transcript.newestIdInChat, last.id);
    reading.begin(chat);
    identities.note(TdJson.obj(chat, "message_sender_id"));
    void header.loadDetails().then(async () => {
      if (!state.isForum) return;
      // TDLib marks messages read only in topics that it was asked for.
      await (loadingTopics ?? topics.of(state.chatId).load());
      reading.beginTopics();
    });
    void pinned.load();
  }
  void identities.load();
  outbox.follow();
  if (outbox.hasSent) await history.open(undefined, true);
  else await history.open(messageId, openAtLatest);
  state.isInitialLoadDone = true;
  outbox.follow();
  state.notifyListeners();
}
