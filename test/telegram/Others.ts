import { keepFolder, pinInOrder } from "./methods/chatLists.ts";
import { recordPins } from "./methods/editing.ts";
import { pollUpdate } from "./methods/polls.ts";
import { blockUpdate } from "./methods/privacy.ts";
import { readMark } from "./methods/reading.ts";
import type { Written } from "./scheme/Tl.ts";
import type { TelegramAccount } from "./TelegramAccount.ts";
import { Administration } from "./world/Administration.ts";
import { reactionUpdates } from "./world/reactionUpdates.ts";
import type { ServerChat } from "./world/ServerChat.ts";
import { isInside } from "./world/ServerMember.ts";
import type { ServerMessage } from "./world/ServerMessage.ts";
import { optionNumber } from "./world/ServerPoll.ts";
import type { ServerTopic } from "./world/ServerTopic.ts";
import { now } from "./world/time.ts";
import { peerOf } from "./world/tlPeer.ts";
import { draftUpdate, markUpdate, muteUpdate, pinUpdate } from "./world/tlSorting.ts";

/** What other people do, and the user on another device. The program hears of it. */
export class Others {
  constructor(private readonly account: TelegramAccount) {}

  /** A channel writes with its own id, below 0. */
  say(chat: ServerChat, from: number, text: string, more?: Partial<ServerMessage>): ServerMessage {
    return this.sayTogether(chat, from, [text], more)[0]!;
  }

  /** The messages of an album come at once. */
  sayTogether(
    chat: ServerChat,
    from: number,
    texts: readonly string[],
    more?: Partial<ServerMessage>,
  ): ServerMessage[] {
    const messages = texts.map((text) => this.account.addMessage(chat, from, text, more));
    this.tell(chat, ...messages.map((message) => this.account.recordNew(chat, message)));
    for (const { copy } of messages)
      if (copy) this.tell(copy.chat, this.account.recordNew(copy.chat, copy.message));
    // Only muted chats stay in the archive.
    if (chat.folder && !chat.mutedUntil && from !== this.account.me) this.archiveElsewhere(chat, false);
    return messages;
  }

  /** They call themselves something else. */
  rename(who: number, firstName: string): void {
    this.account.people.get(who)!.firstName = firstName;
    this.account.tell({ _: "updateUser", user_id: who });
  }

  /** Somebody changes a group or who belongs to it. */
  manage(chat: ServerChat, who: number, act: (administrator: Administration) => Written<"Update">[]): void {
    const wasInside = isInside(chat.own);
    const updates = act(new Administration(this.account, chat, who));
    if (wasInside || isInside(chat.own)) this.account.tell(...updates);
  }

  edit(chat: ServerChat, message: ServerMessage, text: string): void {
    message.text = text;
    message.edited = now();
    this.tell(chat, this.account.recordEdit(chat, message));
  }

  remove(chat: ServerChat, ...messages: ServerMessage[]): void {
    const ids = messages.map(({ id }) => id);
    this.tell(chat, this.account.recordRemoval(chat, ids));
  }

  /** All that was written there goes with it. */
  deleteTopic(chat: ServerChat, { id }: ServerTopic): void {
    const messages = chat.thread(id);
    chat.topics.delete(id);
    this.remove(chat, ...messages);
  }

  /** Who is no member of a group has to ask what is new there. */
  private tell(chat: ServerChat, ...updates: Written<"Update">[]): void {
    if (chat.kind === "user" || isInside(chat.own)) this.account.tell(...updates);
  }

  react(chat: ServerChat, message: ServerMessage, who: number, ...emoji: string[]): void {
    message.reactions.set(who, emoji);
    this.tell(chat, ...reactionUpdates(this.account, chat, message));
  }

  /** Everybody in the chat is told of it by a message. */
  pin(chat: ServerChat, { id }: ServerMessage, who: number): void {
    this.tell(chat, recordPins(this.account, chat, [id], true));
    this.say(chat, who, "", { action: { _: "messageActionPinMessage" }, replyTo: id });
  }

  unpin(chat: ServerChat, ...messages: ServerMessage[]): void {
    const ids = messages.map(({ id }) => id);
    this.tell(chat, recordPins(this.account, chat, ids, false));
  }

  /** They answer a poll; without an answer they take theirs back. */
  vote({ poll }: ServerMessage, who: number, ...answers: number[]): void {
    if (!poll) throw new Error("There is no poll in it");
    poll.votes.set(who, answers.map(optionNumber));
    if (answers.length === 0) poll.votes.delete(who);
    this.account.tell(pollUpdate(poll));
  }

  type(chat: ServerChat, who: number): void {
    const action = { _: "sendMessageTypingAction" } as const;
    if (chat.kind === "user") this.account.tell({ _: "updateUserTyping", user_id: who, action });
    else if (chat.kind === "group")
      this.account.tell({ _: "updateChatUserTyping", chat_id: chat.id, from_id: peerOf(who), action });
    else
      this.account.tell({ _: "updateChannelUserTyping", channel_id: chat.id, from_id: peerOf(who), action });
  }

  /** They have seen what the user wrote, up to this message. */
  read(chat: ServerChat, { id }: ServerMessage): void {
    chat.readOutbox = id;
    if (chat.kind === "channel")
      this.account.tell({ _: "updateReadChannelOutbox", channel_id: chat.id, max_id: id });
    else {
      const update = { _: "updateReadHistoryOutbox", peer: chat.peer, max_id: id };
      this.account.tell(this.account.record(chat, update));
    }
  }

  /** The user reads on another device. */
  readElsewhere(chat: ServerChat, { id }: ServerMessage): void {
    chat.readTo(id);
    const mark = () => readMark(this.account, chat);
    if (chat.kind === "channel") this.account.tellLoosely(mark);
    else this.account.tell(this.account.record(chat, mark()));
  }

  /** The user sorts their chats on another device. */
  pinElsewhere(folder: number, ...chats: ServerChat[]): void {
    pinInOrder(this.account, folder, chats);
    this.account.tellLoosely(pinUpdate(folder, chats));
  }

  archiveElsewhere(chat: ServerChat, isArchived = true): void {
    chat.folder = Number(isArchived);
    chat.pinNumber = 0;
    const moved = { _: "folderPeer", peer: chat.peer, folder_id: chat.folder } as const;
    this.account.tell(this.account.record(null, { _: "updateFolderPeers", folder_peers: [moved] }));
  }

  /** Without a description the folder goes. */
  arrangeFolderElsewhere(id: number, filter?: Written<"DialogFilter">): void {
    keepFolder(this.account, id, filter);
    this.account.tellLoosely({ _: "updateDialogFilter", id, filter });
  }

  blockElsewhere(who: number, isBlocked = true): void {
    this.account.tell(blockUpdate(this.account, who, isBlocked));
  }

  muteElsewhere(chat: ServerChat, isMuted = true): void {
    chat.mutedUntil = isMuted ? 0x7fffffff : 0;
    this.account.tellLoosely(muteUpdate(chat));
  }

  markElsewhere(chat: ServerChat, isUnread = true): void {
    chat.isMarkedUnread = isUnread;
    this.account.tellLoosely(markUpdate(chat));
  }

  /** The user writes something on another device, without sending it; an empty text is sent or thrown away. */
  writeElsewhere(chat: ServerChat, text: string): void {
    chat.draft = text ? { _: "draftMessage", message: text, date: now() } : undefined;
    this.account.tellLoosely(draftUpdate(chat));
  }
}
