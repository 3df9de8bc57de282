import { ChatMembership } from "./actions/ChatMembership.ts";
import { MessageEditing } from "./actions/MessageEditing.ts";
import { MessageRemoval } from "./actions/MessageRemoval.ts";
import { Reactions } from "./actions/Reactions.ts";
import { Reports } from "./actions/Reports.ts";
import { Translations } from "./actions/Translations.ts";
import type { ChatModelServices } from "./ChatModelServices.ts";
import type { ChatRequests } from "./ChatRequests.ts";
import { MessageDetails } from "./details/MessageDetails.ts";
import { Profiles } from "./details/Profiles.ts";
import { ChatActions } from "./header/ChatActions.ts";
import { ChatHeader } from "./header/ChatHeader.ts";
import { ForumTopics } from "./header/ForumTopics.ts";
import { PinnedMessages } from "./header/PinnedMessages.ts";
import { PostingIdentities } from "./header/PostingIdentities.ts";
import { HiddenMessages } from "./history/HiddenMessages.ts";
import { HistoryLoader } from "./history/HistoryLoader.ts";
import { ReadMarker } from "./history/ReadMarker.ts";
import { Restriction } from "./history/Restriction.ts";
import { Transcript } from "./history/Transcript.ts";
import { ComposerModes } from "./sending/ComposerModes.ts";
import { Drafts } from "./sending/Drafts.ts";
import { MediaSender } from "./sending/MediaSender.ts";
import { Outbox } from "./sending/Outbox.ts";
import { Sender } from "./sending/Sender.ts";
import { SendQueue } from "./sending/SendQueue.ts";
import type { ConversationState } from "./state/ConversationState.ts";
import { UpdateHandler } from "./updates/UpdateHandler.ts";

export type ConversationParts = ReturnType<typeof connectParts>;

/** Makes everything that works on one conversation's state, each for one concern. */
export function connectParts(state: ConversationState, requests: ChatRequests, services: ChatModelServices) {
  const queue = SendQueue.of(requests, state.chatId);
  const profiles = new Profiles(state.chatId, requests);
  const details = new MessageDetails(state, requests, profiles);

  const restriction = new Restriction(state);
  const hidden = new HiddenMessages(state, requests, services);
  const transcript = new Transcript(state, details, hidden);
  const history = new HistoryLoader(state, requests, transcript, restriction);
  const reading = new ReadMarker(state, requests, services);

  const header = new ChatHeader(state, requests, restriction);
  const actions = new ChatActions(state, profiles);
  const pinned = new PinnedMessages(state, requests);
  const topics = new ForumTopics(state, requests);
  const identities = new PostingIdentities(state, requests, profiles);

  const drafts = new Drafts(state, requests, queue);
  const modes = new ComposerModes(state, drafts);
  const outbox = new Outbox(state, requests, queue, drafts, transcript, () => void history.loadLatest());
  const media = new MediaSender(requests, queue, outbox, services);
  const sender = new Sender(state, requests, queue, outbox, drafts, transcript);

  const removal = new MessageRemoval(state, requests, transcript, pinned, modes, outbox);
  const updates = new UpdateHandler(state, {
    transcript,
    history,
    details,
    removal,
    reading,
    header,
    actions,
    pinned,
    identities,
    drafts,
    outbox,
  });

  return {
    requests,
    services,
    hidden,
    transcript,
    history,
    reading,
    header,
    actions,
    pinned,
    topics,
    identities,
    drafts,
    modes,
    outbox,
    media,
    sender,
    removal,
    updates,
    editing: new MessageEditing(state, requests, queue, drafts, modes),
    reactions: new Reactions(state.chatId, requests, profiles),
    translations: new Translations(state, requests),
    reports: new Reports(state, requests, hidden),
    membership: new ChatMembership(state, requests),
  };
}
