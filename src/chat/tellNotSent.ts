import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { dotted } from "../l10n/dotted.ts";
import { refusalText } from "../l10n/refusalText.ts";
import type { Account } from "../models/Account.ts";
import { nameWithMark } from "../people/nameWithMark.ts";
import { forumTopicId } from "../records/forumTopicId.ts";
import { TdError } from "../tdlib/TdError.ts";
import { ChatOutbox, type OutboxOwner } from "./model/outbox/ChatOutbox.ts";
import { type NotSent, notSent } from "./model/outbox/notSent.ts";
import { openConversations } from "./screen/state/openConversations.ts";

/** What is refused meanwhile is told together. */
const collectMs = 1000;
/** So long nothing more is told: one refusal mostly has many others behind it. */
const restMs = 15_000;
const mostNames = 3;

interface Refusal extends NotSent {
  /** Of a message that TDLib has. */
  readonly messageId?: number;
}

/** Says what wasn't sent where the user doesn't see it, as in a chat that they have left. */
export function tellNotSent(account: OutboxOwner & Pick<Account, "people">): void {
  const { td, people } = account;
  let refusals: Refusal[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  let nextAt = 0;

  const add = (refusal: Refusal) => {
    refusals.push(refusal);
    timer ??= setTimeout(() => void tell(), Math.max(collectMs, nextAt - performance.now()));
  };

  const tell = async () => {
    const collected = refusals;
    refusals = [];
    timer = undefined;
    const remaining = await Promise.all(collected.map(hasRemained));
    const unseen = collected.filter((refusal, index) => remaining[index] && !isSeen(refusal));
    if (unseen.length === 0) return;
    nextAt = performance.now() + restMs;
    const names = [...new Set(unseen.map(({ chatId }) => nameOf(chatId)))];
    const reasons = new Set(unseen.map(({ error }) => refusalText(error)));
    // A wait may be over by now.
    const reason = dotted(...reasons) || AppStrings.t("refusedByTelegram");
    const value1 = names.slice(0, mostNames).join(AppStrings.t("listSeparator"));
    const more = names.length > mostNames ? "…" : "";
    showToast(AppStrings.t("chatNotSentTo", { value1: value1 + more, value2: reason }), td);
  };

  /** Not if the user took it back, or whoever sent it for them and tells them what became of it. */
  const hasRemained = async ({ chatId: chat_id, messageId: message_id }: Refusal) =>
    message_id === undefined || (await td.ask({ "@type": "getMessage", chat_id, message_id })) !== undefined;

  const isSeen = ({ chatId, topicId }: Refusal) =>
    [...openConversations(td)].some(
      ({ model, showsEnd }) =>
        model.chatId === chatId && (model.topicId === undefined || model.topicId === topicId) && showsEnd,
    );

  const nameOf = (chatId: number) =>
    chatId === people.myId ? AppStrings.t("savedMessagesTitle") : nameWithMark(chatId, people.nameOf(chatId));

  td.resources.add(notSent(td).listen(add));
  td.resources.addCallback(() => clearTimeout(timer));
  td.updates.listen((update) => {
    if (update["@type"] !== "updateMessageSendFailed") return;
    const { message, old_message_id, error } = update;
    const { id: messageId, chat_id: chatId, topic_id } = message;
    const refusal = { messageId, chatId, topicId: forumTopicId(topic_id), error: TdError.from(error) };
    // When the library dies before that is known, the next run finds out.
    ChatOutbox.of(account, chatId)
      .hasArrived(message, old_message_id)
      .then(
        (isThere) => isThere || add(refusal),
        () => {},
      );
  });
}
