import type { message } from "../../protocol/generated/td.ts";
import type { PageStart } from "../base/PagedList.ts";
import { showPhotos } from "../media/images/showPhotos.tsx";
import { ChatMessage } from "../records/ChatMessage.ts";
import { forumTopicId } from "../records/forumTopicId.ts";
import { MessagePages } from "../records/MessagePages.ts";
import { messageIdStep } from "../tdlib/messageIdStep.ts";
import { searchChat, searchNewer } from "../tdlib/searchChat.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/**
 * Shows a picture over everything, among all photos of its chat or topic. Those that the conversation doesn't have are
 * looked for: it stays where it is.
 */
export async function showChatPhotos(
  model: ChatViewModel,
  opened: ChatMessage,
  from: Element | null,
): Promise<void> {
  const { account, messages, window } = model;
  const { td } = account;
  if (!ChatMessage.isSent(opened) || !ChatMessage.isPhoto(opened) || opened.isVanishing) {
    // What is on its way has no place among the others yet.
    const items = messages.filter((message) => !ChatMessage.isSent(message));
    return showPhotos(td, opened, { items }, from);
  }
  const filter = { "@type": "searchMessagesFilterPhoto" } as const;
  const place = { chat_id: model.chatId, ...model.address, filter };
  const question = { ...place, query: "", limit: 100 };
  const isNews = ({ chat_id, topic_id, content }: message) =>
    chat_id === model.chatId &&
    (model.topicId === undefined || forumTopicId(topic_id) === model.topicId) &&
    content["@type"] === "messagePhoto";
  const loaded = messages.filter(
    (message) => ChatMessage.isPhoto(message) && ChatMessage.isSent(message) && !window.isAhead(message),
  );
  const index = loaded.findIndex(({ id }) => id === opened.id);
  const older = new PhotoPages(
    account,
    (start) => searchChat(td, question, start || String(opened.id + messageIdStep)),
    index < 0 ? [opened] : loaded.slice(0, index + 1).reverse(),
  );
  const newer = new PhotoPages(
    account,
    (start) => searchNewer(td, question, start || String(opened.id)),
    index < 0 ? [] : loaded.slice(index + 1),
    isNews,
  );
  void Promise.all([
    td.ask({ "@type": "getChatMessageCount", ...place }),
    // The newest one is the first.
    td.ask({ "@type": "getChatMessagePosition", ...place, message_id: opened.id }),
  ]).then(([all, position]) => {
    if (!all || !position) return;
    older.tellTotal(all.count - position.count + 1);
    newer.tellTotal(position.count - 1);
  });
  void newer.loadMore();
  await older.loadMore();
  await showPhotos(td, opened, newer, from, older);
  older.dispose();
  newer.dispose();
}

/** Photos on one side of a message, the nearest first. */
class PhotoPages extends MessagePages {
  total: number | undefined;

  constructor(
    account: ConstructorParameters<typeof MessagePages>[0],
    ask: ConstructorParameters<typeof MessagePages>[1],
    /** Here already. */
    private known: readonly ChatMessage[] | undefined,
    isNews?: (message: message) => boolean,
  ) {
    super(account, ask, { isNews });
  }

  tellTotal(count: number): void {
    this.total = count;
    this.notifyListeners();
  }

  protected override async loadPage(start: PageStart) {
    const { known } = this;
    if (!known) return super.loadPage(start);
    // When something was missed, they are asked for, too.
    this.known = undefined;
    return { items: known, next: String(known.at(-1)?.id ?? ""), isLast: false };
  }

  /** What is sent now comes after all others. */
  protected override addFirst(photo: ChatMessage): void {
    if (this.state === "complete") this.change((photos) => [...photos, photo]);
  }
}
