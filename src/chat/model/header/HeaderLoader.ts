/*
 * Fills the conversation state from the account's shared stores and keeps it in step with them.
 * The constructor shows what is known already and subscribes to changes; `loadChat` then asks for
 * the chat and keeps its type, which `loadDetails` needs to choose what follows. Later changes
 * arrive in `follow`, which picks the matching show method by the kind of change. The show methods
 * read a store and write the state without notifying, so several can run before their caller
 * notifies once.
 */
import type { Chat, ChatMemberStatus, ChatType, secretChat } from "../../../../protocol/generated/td.ts";
import type { ForumTopics } from "../../../channels/topics/ForumTopics.ts";
import type { ChatStore } from "../../../chats/store/ChatStore.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { watchTexts } from "../../../l10n/watchTexts.ts";
import type { Account } from "../../../models/Account.ts";
import type { People, PeopleChange } from "../../../people/People.ts";
import { roleOf } from "../../../people/roleOf.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { Restriction } from "../history/Restriction.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { applyChat } from "./applyChat.ts";
import { applyRights } from "./applyRights.ts";
import { nextTopic } from "./nextTopic.ts";
import { parseBotInfo } from "./parseBotInfo.ts";

/** Everything around the messages: who is there and what the user may do. */
export class HeaderLoader {
  /**
   * Undefined until `loadChat` succeeds; `loadDetails` then does nothing but notify.
   */
  private type: ChatType | undefined;
  /** Whoever opens a group that has long gone on elsewhere wants to read it. */
  private isFormer = false;

  private readonly td: TdAccount;
  private readonly people: People;
  private readonly chats: ChatStore;
  private readonly topics: ForumTopics;
  /**
   * `showGroup` runs again with changes of the group; without this flag it would add the topic
   * listeners each time.
   */
  private followsTopics = false;

  constructor(
    private readonly state: ConversationState,
    account: Pick<Account, "td" | "people" | "chats" | "replyKeyboards" | "topics">,
    private readonly restriction: Restriction,
  ) {
    this.td = account.td;
    this.people = account.people;
    this.chats = account.chats;
    this.topics = account.topics;
    const { people } = this;
    // Writes undefined when no message sets a keyboard or the one that does isn't here, which
    // takes away a keyboard shown before.
    const showKeyboard = () => {
      const setter = account.replyKeyboards.setterIn(state.chatId);
      state.activeReplyKeyboard = setter && state.isHere(setter) ? setter.replyKeyboard : undefined;
    };
    // The listener below hears only of changes, so what is there already has to be read once.
    showKeyboard();
    state.resources.add(
      account.replyKeyboards.addListener(() => {
        showKeyboard();
        state.notifySoon();
      }),
    );
    state.resources.add(people.changes.listen((change) => this.follow(change)));
    // Title and status are stored as finished texts, so new texts show only after both are written
    // again.
    state.resources.add(
      watchTexts(() => {
        this.showChat();
        this.showPeerStatus();
        state.notifySoon();
      }),
    );
    this.showMe();
    this.showMute();
    // Who can't write never sees a field for it.
    if (people.isChannel(state.chatId)) this.showGroup();
    else this.showRights();
  }

  /** What TDLib knows of the chat itself. Undefined when it doesn't know the chat. */
  async loadChat(): Promise<Chat | undefined> {
    try {
      const chat = await this.td.query({ "@type": "getChat", chat_id: this.state.chatId });
      applyChat(this.state, chat);
      this.showMute();
      this.showRights();
      this.type = chat.type;
      this.showChat();
      return chat;
    } catch (error) {
      // The error goes to the restriction instead of the caller, who only learns that there is no
      // chat.
      this.restriction.noteError(error);
      return undefined;
    }
  }

  /** The chat's own setting may leave it to that for all chats of its kind. */
  showMute(): void {
    // An open topic brings its own mute setting, which the chat's must not overwrite.
    if (this.state.topic) return;
    this.state.isMuted = this.chats.find(this.state.chatId)?.isMuted ?? false;
  }

  /** The other side: needs `loadChat` before. */
  async loadDetails(): Promise<void> {
    const { state, people } = this;
    switch (this.type?.["@type"]) {
      case "chatTypePrivate":
        this.showPeer();
        this.showPeerStatus();
        // The answer may come from the server: the composer doesn't wait for it.
        void this.loadPrice(this.type.user_id);
        break;
      case "chatTypeSecret": {
        this.showPeerStatus();
        const secretChat = await this.td.ask({
          "@type": "getSecretChat",
          secret_chat_id: this.type.secret_chat_id,
        });
        if (secretChat) this.showSecretChat(secretChat);
        break;
      }
      case "chatTypeBasicGroup":
        // Noted on opening: a group upgraded before that stays open for reading, while one
        // upgraded later makes `follow` lead on to its successor.
        this.isFormer = this.supergroupId !== 0;
        this.showGroup();
        break;
      case "chatTypeSupergroup":
        this.showGroup();
        // Not awaited, so the conversation opens without the full info.
        void people.loadGroupInfo(state.chatId);
    }
    state.notifySoon();
  }

  /** Both sides must be there before anybody can write. */
  showSecretChat({ state: { "@type": secretChatState } }: secretChat): void {
    const { state } = this;
    state.secretChatState = secretChatState;
    // Has to come before the status line, which borrows the composer's notice while the chat isn't
    // ready.
    this.showRights();
    if (secretChatState === "secretChatStateReady") this.showPeerStatus();
    else state.statusText = state.composerNotice;
  }

  private follow({ id, what }: PeopleChange): void {
    const { state } = this;
    const isPeer = id === state.peerUserId;
    // The stores tell of everybody; only this chat, the other side and the user matter here, and
    // the rest causes no notification.
    if (id !== state.chatId && !isPeer && id !== this.people.myId) return;
    if (what === "look") {
      // Separate checks, as one id can be several at once: in the chat with oneself, the chat, the
      // other side and the user share a number.
      if (id === this.people.myId) this.showMe();
      if (id === state.chatId) this.showChat();
      if (isPeer) this.showPeer();
    } else if (what === "status") {
      // Marks the status as news, which changes how going offline is worded.
      if (isPeer) this.showPeerStatus(true);
    } else if (what === "group" && this.supergroupId !== 0 && !this.isFormer)
      void this.lead(this.supergroupId);
    else if (what === "group") this.showGroup();
    else if (what === "rights") this.showRights();
    else if (isPeer) this.showPeerInfo();
    else this.showGroupInfo();
    state.notifySoon();
  }

  /** The supergroup that a basic group became; 0 without any. */
  private get supergroupId(): number {
    const group = this.people.group(this.state.chatId);
    // A group that isn't known, a supergroup and a basic group never upgraded all give 0.
    return group?.["@type"] === "basicGroup" ? (group.upgraded_to_supergroup_id ?? 0) : 0;
  }

  private async lead(supergroup_id: number): Promise<void> {
    const chat = await this.td.ask({ "@type": "createSupergroupChat", supergroup_id, force: false });
    // The successor's id is set only once TDLib has given its chat; without that there is nowhere
    // to lead, and the group is shown as it now is.
    if (chat) this.state.successorId = chat.id;
    else this.showGroup();
    this.state.notifySoon();
  }

  /** `status` is the user's own, if it is newer than what TDLib has told. */
  showRights(status?: ChatMemberStatus): void {
    applyRights(this.state, this.people, nextTopic(this.state, this.topics), status);
  }

  /** A topic may be closed or renamed, or another one be written to. */
  private followTopics(): void {
    const { state } = this;
    // Only a forum written to as a whole needs this: in a single topic or a feed the next message
    // doesn't move between topics.
    if (this.followsTopics || !state.isForum || state.isFeed || state.topicId !== undefined) return;
    this.followsTopics = true;
    const follow = () => {
      // Keeps the values from before, since the listeners may be called often and only a different
      // notice or topic name is worth a notification.
      const { composerNotice, nextTopicName } = state;
      this.showRights();
      if (state.composerNotice !== composerNotice || state.nextTopicName !== nextTopicName)
        state.notifySoon();
    };
    state.resources.add(this.topics.of(state.chatId).addListener(follow));
    state.resources.add(state.writing.addListener(follow));
  }

  private showMe(): void {
    const { me } = this.people;
    if (!me) return;
    this.state.meUserId = me.id;
    this.state.meName = me.name;
    this.state.mePhoto = me.photo;
  }

  private showChat(): void {
    const { state, people } = this;
    const chat = people.chat(state.chatId);
    if (!chat) return;
    // An empty name leaves the title that was there.
    state.title = state.isSavedMessages ? AppStrings.t("savedMessagesTitle") : chat.name || state.title;
    state.photo = chat.photo;
  }

  private showPeer(): void {
    const { state } = this;
    const person = this.people.person(state.peerUserId ?? 0);
    if (!person) return;
    // The other side of a secret chat doesn't count as a bot here, whatever the store says.
    state.isBot = !state.isSecret && person.isBot;
    // TDLib doesn't tell that they are never seen again.
    if (person.user.type["@type"] === "userTypeDeleted") this.showPeerStatus();
    this.restriction.noteOwner(person.user);
    this.showRights();
  }

  private showPeerStatus(isNews = false): void {
    const { state } = this;
    const person = this.people.person(state.peerUserId ?? 0);
    // The chat with oneself has no status line, and an unknown person leaves the old one.
    if (!person || state.isSavedMessages) return;
    state.isOnline = person.isOnline;
    // Who left only now: a time would say no more.
    const hasLeft = isNews && person.user.status["@type"] === "userStatusOffline";
    const text = hasLeft ? "" : TDParse.userStatus(person.user);
    // Somebody who goes offline while the chat is open gets the plain offline text. On opening,
    // the same status gives the text from `TDParse.userStatus`, and an empty one stays empty.
    state.statusText = text || (isNews ? AppStrings.t("chatOffline") : "");
  }

  private showPeerInfo(): void {
    const { state } = this;
    const info = this.people.userInfo(state.peerUserId ?? 0);
    // Secret chats take neither a bot menu nor a price from here.
    if (!info || state.isSecret) return;
    // Without bot info the menu becomes undefined and the commands an empty list, so those shown
    // before disappear.
    const { menu, commands = [] } = info.bot_info ? parseBotInfo(info.bot_info) : {};
    state.botMenu = menu;
    state.botCommands = commands;
    state.paidMessageStarCount = info.outgoing_paid_message_star_count;
  }

  /** What a message to the user costs; for some only Telegram's server can tell. */
  private async loadPrice(userId: number): Promise<void> {
    const { state } = this;
    // A failure counts as having no info, so the question below is still asked.
    const info = await this.people.loadUserInfo(userId).catch(() => undefined);
    // A price other than 0 needs no second question, and bots are left out of it.
    if (info?.outgoing_paid_message_star_count || state.isBot) return;
    const answer = await this.td.ask({ "@type": "canSendMessageToUser", user_id: userId, only_local: false });
    if (answer?.["@type"] !== "canSendMessageToUserResultUserHasPaidMessages") return;
    state.paidMessageStarCount = answer.outgoing_paid_message_star_count;
    // `loadDetails` has not waited, so the late price needs a notification of its own.
    state.notifySoon();
  }

  private showGroup(): void {
    const { state, people } = this;
    const group = people.group(state.chatId);
    if (!group) return;
    // A count of 0 means nothing better is known, so the old number stays.
    state.memberCount = people.memberCount(state.chatId) || state.memberCount;
    if (group["@type"] === "supergroup") {
      state.isChannel = group.is_channel;
      state.isForum = group.is_forum;
      state.joinByRequest = group.join_by_request;
      // Administrators write for nothing.
      state.paidMessageStarCount = roleOf(group.status) === "member" ? group.paid_message_star_count : 0;
    }
    // Comes after the block above because it reads `isForum`, which may have been set only there.
    this.followTopics();
    this.showRights();
    if (group["@type"] === "supergroup") this.restriction.noteOwner(group);
  }

  /**
   * Takes the member count for both kinds of group, but a price only from a supergroup's full
   * info.
   */
  private showGroupInfo(): void {
    const { state, people } = this;
    state.memberCount = people.memberCount(state.chatId) || state.memberCount;
    const info = people.groupInfo(state.chatId);
    if (info?.["@type"] === "supergroupFullInfo") {
      state.paidMessageStarCount = info.outgoing_paid_message_star_count;
    }
  }
}
