/*
 * Fills the conversation state by asking TDLib for the chat, the other side and the user.
 * `loadChat` has to succeed first, because it keeps the chat's type, by which `loadDetails`
 * chooses its requests. What is needed at once is awaited, while full info is left running and
 * notifies by itself when it arrives. The public apply methods take an object that is already
 * there and write it to the same state without a request.
 */
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { Restriction } from "../history/Restriction.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { applyChat } from "./applyChat.ts";
import { applyMemberStatus } from "./applyMemberStatus.ts";
import { applySecretChat } from "./applySecretChat.ts";
import { parseBotInfo } from "./parseBotInfo.ts";
import { paidMessageStars } from "./starCount.ts";

const botTypes = new Set(["userTypeBot", "userTypeRegularBot"]);

/** Loads everything around the messages: who is there and what the user may do. */
export class ChatHeader {
  /**
   * Stays empty until `loadChat` succeeds; `loadDetails` then matches no case and only notifies.
   */
  private type: TdObject = {};
  /**
   * Holds the promise rather than a result, so callers that overlap share one request.
   */
  private me: Promise<void> | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly requests: ChatRequests,
    private readonly restriction: Restriction,
  ) {}

  /** What TDLib knows of the chat itself. Undefined when it doesn't know the chat. */
  async loadChat(): Promise<TdObject | undefined> {
    try {
      const chat = await this.requests.query({ "@type": "getChat", chat_id: this.state.chatId });
      applyChat(this.state, chat);
      this.type = TdJson.obj(chat, "type") ?? {};
      return chat;
    } catch (error) {
      // A refusal may say why the chat can't be shown, so it is handed on instead of thrown;
      // callers see only undefined.
      this.restriction.noteError(error);
      return undefined;
    }
  }

  /** The other side: needs `loadChat` before. */
  async loadDetails(): Promise<void> {
    switch (this.type["@type"]) {
      case "chatTypePrivate":
        await this.loadPrivate();
        break;
      case "chatTypeSecret":
        await this.loadSecret();
        break;
      case "chatTypeBasicGroup":
        await this.loadBasicGroup(TdJson.integer(this.type, "basic_group_id") ?? 0);
        break;
      case "chatTypeSupergroup":
        await this.loadSupergroup(this.state.supergroupId ?? 0);
    }
    this.state.notifySoon();
  }

  /** The user's own name and picture, asked for once. */
  loadMe(): Promise<void> {
    this.me ??= this.askMe();
    return this.me;
  }

  isBasicGroup(id: number | undefined): boolean {
    // In other kinds of chat the stored type has no such id, and two undefined values must not
    // pass for a match.
    return id !== undefined && id === TdJson.integer(this.type, "basic_group_id");
  }

  applyGroup(group: TdObject): void {
    // A count that is missing or 0 doesn't wipe out the number already known.
    this.state.memberCount = TdJson.integer(group, "member_count") || this.state.memberCount;
    applyMemberStatus(this.state, TdJson.obj(group, "status"));
  }

  applySupergroup(group: TdObject): void {
    this.state.isChannel = TdJson.boolean(group, "is_channel") ?? false;
    // Once set, this stays set here, whereas the flags around it follow each group that comes in.
    this.state.isForum ||= TdJson.boolean(group, "is_forum") ?? false;
    this.state.joinByRequest = TdJson.boolean(group, "join_by_request") ?? false;
    this.state.paidMessageStarCount = administers(group) ? 0 : paidMessageStars(group);
    // Shares the member count and the user's own status with basic groups.
    this.applyGroup(group);
    this.restriction.noteOwner(group);
  }

  private async askMe(): Promise<void> {
    const me = await this.requests.ask({ "@type": "getMe" });
    // Without an answer the state keeps what it has.
    if (!me) return;
    this.state.meUserId = TdJson.integer(me, "id");
    this.state.meName = TDParse.userName(me);
    this.state.mePhoto = TDParse.smallPhoto(TdJson.obj(me, "profile_photo"));
    this.state.notifySoon();
  }

  private async loadPrivate(): Promise<void> {
    const { state } = this;
    const userId = state.peerUserId;
    if (userId === undefined) return;
    // Asked side by side to save a round trip. `loadMe` must be done before the next line, which
    // compares with the id it stores.
    const [user] = await Promise.all([this.askPeer(userId), this.loadMe()]);
    // Stands before the check for the user, so the chat with oneself gets its title even if that
    // request had no answer.
    if (userId === state.meUserId) state.title = AppStrings.t("savedMessagesTitle");
    if (!user) return;
    // Has to be set before `loadFullInfo` starts, which reads it to decide on a second request.
    state.isBot = botTypes.has(TdJson.str(TdJson.obj(user, "type") ?? {}, "@type") ?? "");
    this.restriction.noteOwner(user);
    // Both answers may come from the server: the composer doesn't wait for them.
    void this.loadFullInfo(userId);
  }

  private async loadSecret(): Promise<void> {
    const { state } = this;
    // Neither request needs the other's answer, so they run together, and each answer is used even
    // if the other is missing.
    const [user, secretChat] = await Promise.all([
      this.askPeer(state.peerUserId ?? 0),
      this.requests.ask({ "@type": "getSecretChat", secret_chat_id: state.secretChatId ?? 0 }),
    ]);
    if (user) {
      state.title = TDParse.userName(user);
      // A photo that is already there wins over the one from the profile.
      state.photo ??= TDParse.smallPhoto(TdJson.obj(user, "profile_photo"));
    }
    if (secretChat) applySecretChat(state, secretChat);
  }

  /**
   * Gets the user and writes presence and status text on the way, for private and secret chats
   * alike.
   */
  private async askPeer(userId: number): Promise<TdObject | undefined> {
    const user = await this.requests.ask({ "@type": "getUser", user_id: userId });
    if (!user) return undefined;
    this.state.isOnline = TDParse.isUserOnline(user);
    this.state.statusText = TDParse.userStatus(user);
    return user;
  }

  private async loadFullInfo(userId: number): Promise<void> {
    const { state } = this;
    const info = await this.requests.ask({ "@type": "getUserFullInfo", user_id: userId });
    const bot = info && TdJson.obj(info, "bot_info");
    if (bot) {
      const { menu, commands } = parseBotInfo(bot);
      state.botMenu = menu;
      state.botCommands = commands;
    }
    let stars = info ? paidMessageStars(info) : 0;
    // Full info that names a price settles it, and bots aren't asked about. For anybody else a 0
    // leads to the second request, where only the answer about paid messages changes it.
    if (stars === 0 && !state.isBot) {
      const answer = await this.requests.ask({
        "@type": "canSendMessageToUser",
        user_id: userId,
        only_local: false,
      });
      if (answer?.["@type"] === "canSendMessageToUserResultUserHasPaidMessages")
        stars = paidMessageStars(answer);
    }
    state.paidMessageStarCount = stars;
    // `loadDetails` doesn't wait for this method, so its own notification may be long past.
    state.notifySoon();
  }

  private async loadBasicGroup(id: number): Promise<void> {
    const group = await this.requests.ask({ "@type": "getBasicGroup", basic_group_id: id });
    if (group) this.applyGroup(group);
  }

  private async loadSupergroup(id: number): Promise<void> {
    const group = await this.requests.ask({ "@type": "getSupergroup", supergroup_id: id });
    if (group) this.applySupergroup(group);
    // Left running, so opening the chat doesn't wait for it; it notifies when done.
    void this.loadSupergroupFullInfo(id);
  }

  private async loadSupergroupFullInfo(id: number): Promise<void> {
    const info = await this.requests.ask({ "@type": "getSupergroupFullInfo", supergroup_id: id });
    if (info) this.applySupergroupFullInfo(info);
  }

  applySupergroupFullInfo(info: TdObject): void {
    this.state.memberCount = TdJson.integer(info, "member_count") || this.state.memberCount;
    this.state.paidMessageStarCount = paidMessageStars(info);
    this.state.notifySoon();
  }
}

/** Administrators write for nothing. */
function administers(group: TdObject): boolean {
  // A group without a status gives undefined here and so counts as not administered.
  const status = TdJson.obj(group, "status")?.["@type"];
  return status === "chatMemberStatusCreator" || status === "chatMemberStatusAdministrator";
}
