import type { Account } from "../../models/Account.ts";
import { ChatMembership } from "./actions/ChatMembership.ts";
import { MessageEditing } from "./actions/MessageEditing.ts";
import { MessageMarks } from "./actions/MessageMarks.ts";
import { MessageRemoval } from "./actions/MessageRemoval.ts";
import { Reports } from "./actions/Reports.ts";
import { Translations } from "./actions/Translations.ts";
import type { ChatModelServices } from "./ChatModelServices.ts";
import { MessageDetails } from "./details/MessageDetails.ts";
import { ChatActions } from "./header/ChatActions.ts";
import { HeaderLoader } from "./header/HeaderLoader.ts";
import { OpenTopic } from "./header/OpenTopic.ts";
import { PinnedMessages } from "./header/PinnedMessages.ts";
import { PostingIdentities } from "./header/PostingIdentities.ts";
import { PostingRights } from "./header/PostingRights.ts";
import { followTexts } from "./history/followTexts.ts";
import { HiddenMessages } from "./history/HiddenMessages.ts";
import { HistoryLoader } from "./history/HistoryLoader.ts";
import { HistoryPages } from "./history/HistoryPages.ts";
import { ReadMarker } from "./history/ReadMarker.ts";
import { Restriction } from "./history/Restriction.ts";
import { Transcript } from "./history/Transcript.ts";
import { ChatOutbox } from "./outbox/ChatOutbox.ts";
import { OutboxBubbles } from "./sending/OutboxBubbles.ts";
import { Sender } from "./sending/Sender.ts";
import type { ConversationState } from "./state/ConversationState.ts";
import { UpdateHandler } from "./updates/UpdateHandler.ts";
import { ComposerModes } from "./writing/ComposerModes.ts";

export type ConversationParts = ReturnType<typeof connectParts>;

/** Makes everything that works on one conversation's state, each for one concern. */
export function connectParts(state: ConversationState, account: Account, services: ChatModelServices) {
  const { td, people, chats, files, blocked, unwanted } = account;
  const { chatId, topicId } = state;
  const { topics } = account;
  const ownTopics = topicId === undefined ? undefined : topics.of(chatId);
  const box = ChatOutbox.of(account, chatId);
  const details = new MessageDetails(state, td, people, unwanted, box.edits);

  const restriction = new Restriction(state);
  const hidden = new HiddenMessages(state, td, services, unwanted);
  const transcript = new Transcript(state, details, hidden);
  followTexts(state, td, transcript);
  const history = new HistoryLoader(state, new HistoryPages(state, td, restriction), transcript);
  const reading = new ReadMarker(state, td, chats, services, topics);

  const header = new HeaderLoader(state, account, restriction);
  const actions = new ChatActions(state, people);
  const pinned = new PinnedMessages(state, td, unwanted);
  const identities = PostingIdentities.of(account, chatId);

  const openTopic = ownTopics && new OpenTopic(state, ownTopics, topicId!, header, history);
  const modes = new ComposerModes(state, account);
  const outbox = new OutboxBubbles(state, box, transcript, files, () => history.startAtLatest());
  const sender = new Sender(state, account, outbox);

  const removal = new MessageRemoval(state, td, transcript, pinned, modes, outbox);
  const updates = new UpdateHandler(state, {
    transcript,
    history,
    details,
    removal,
    header,
    actions,
    pinned,
    outbox,
    reading,
  });

  return {
    account,
    td,
    services,
    details,
    hidden,
    transcript,
    history,
    reading,
    header,
    actions,
    pinned,
    topics,
    openTopic,
    identities,
    modes,
    outbox,
    sender,
    removal,
    updates,
    editing: new MessageEditing(state, td, box.edits, transcript, modes),
    marks: new MessageMarks(state, td, people),
    translations: new Translations(state, td),
    reports: new Reports(state, td, blocked),
    membership: new ChatMembership(state, td, chats, header, ownTopics),
    rights: new PostingRights(state, people, topics),
  };
}
