import type * as td from "../../../protocol/generated/td.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { named } from "../../l10n/named.ts";
import { declinedJoining, isEndedInvitation } from "../../l10n/refusalText.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";
import { TDParse } from "../../records/TDParse.ts";
import { allTold } from "../../tdlib/choices/allTold.ts";
import { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxyLink } from "../../tdlib/connection/parseProxyLink.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../../tdlib/TdObject.ts";
import { chooseTopic } from "../chooseTopic.tsx";
import { ChatOutbox, type OutboxOwner } from "../model/outbox/ChatOutbox.ts";
import { newEntry } from "../model/outbox/newEntry.ts";
import { composedText } from "../model/sending/composedText.ts";
import { contents } from "../model/sending/contents.ts";
import type { WritingOwner } from "../model/writing/DraftKeeper.ts";
import { Writing } from "../model/writing/Writing.ts";
import type { LinkOrigin, LinkServices } from "./LinkOpener.ts";
import { readPlainLink } from "./telegramLinks.ts";

/** Each acts on one kind of link; false when it can't be followed inside the program. */
type Roads = TdHandlers<td.InternalLinkType, Promise<boolean | void>, [link: string]>;

interface ChatEntrance {
  readonly messageId?: number;
  readonly topicId?: number;
  readonly draft?: FormattedText;
  /** A bot hears it once the user starts it. */
  readonly startParameter?: string;
}

const loginLinks: ReadonlySet<td.InternalLinkType["@type"]> = new Set([
  "internalLinkTypeQrCodeAuthentication",
  "internalLinkTypeAuthenticationCode",
  "internalLinkTypeOauth",
]);

/** Follows links of Telegram's own inside the program. */
export class TelegramLinkOpener {
  private readonly isStillHere: () => boolean;

  constructor(
    private readonly navigator: Navigator,
    private readonly account: OutboxOwner & WritingOwner,
    private readonly services: Pick<LinkServices, "miniApps" | "offerProxy">,
  ) {
    this.isStillHere = navigator.markPlace();
  }

  private get td(): TdAccount {
    return this.account.td;
  }

  /** False when the link is better opened elsewhere. */
  async open(link: string, origin: LinkOrigin = "program"): Promise<boolean> {
    const proxy = parseProxyLink(link);
    if (proxy) {
      await this.services.offerProxy(proxy);
      return true;
    }
    try {
      const type = await this.ask({ "@type": "getInternalLinkType", link });
      if (origin === "miniApp" && loginLinks.has(type["@type"])) return true;
      const following = handle(this.roads, type, link);
      if (following && (await following) !== false) return true;
    } catch (error) {
      if (isEndedInvitation(error)) {
        showToast("refusedInvitation");
        return true;
      }
      // What the link says by itself may still do.
    }
    return this.openPlain(link);
  }

  private readonly roads: Roads = {
    internalLinkTypePublicChat: (type) =>
      this.openPublicChat(type.chat_username, { text: type.draft_text.trim(), entities: [] }),
    internalLinkTypeDirectMessagesChat: (type) => this.openPublicChat(type.channel_username),
    internalLinkTypeMessage: async (type, url) => {
      const info = await this.ask({ "@type": "getMessageLinkInfo", url });
      const { chat_id, message } = info;
      const topicId = forumTopicId(info.topic_id);
      await this.openChat(chat_id, { messageId: message?.id, topicId });
      // A topic is called by the number of its first message, which needn't be there.
      if (message || new URL(type.url).searchParams.get("post") === String(topicId)) return;
      // Whoever looks for a post would take what stands there for it.
      const isHidden = !info.is_public && !this.account.people.isJoined(chat_id);
      showToast(isHidden ? "linkHandlerMembersOnly" : "refusedMissing");
    },
    internalLinkTypeUserPhoneNumber: async (type) => {
      const { phone_number } = type;
      const user = await this.ask({ "@type": "searchUserByPhoneNumber", phone_number, only_local: false });
      await this.openUser(user.id);
    },
    internalLinkTypeUserToken: async (type) => {
      const user = await this.ask({ "@type": "searchUserByToken", token: type.token });
      await this.openUser(user.id);
    },
    internalLinkTypeSavedMessages: async () => {
      await this.openUser((await this.ask({ "@type": "getMe" })).id);
    },
    internalLinkTypeChatInvite: (type, link) => this.joinChat(type.invite_link || link),
    internalLinkTypeChatFolderInvite: (type, link) => this.joinFolder(type.invite_link || link),
    internalLinkTypeBotStart: (type) => this.startBot(type),
    internalLinkTypeBotStartInGroup: (type) => this.startBotInGroup(type),
    internalLinkTypeMessageDraft: async (type) => {
      const draft = formatted(type.text);
      if (draft.text.trim() === "") return;
      const chosen = await this.navigator.push("chatPicker", { titleKey: "topicChatShare", chooseTopic });
      if (chosen) await this.openChat(chosen.chat.chatId, { topicId: chosen.topicId, draft });
    },
    internalLinkTypeBusinessChat: async (type) => {
      const link_name = type.link_name.trim();
      const info = await this.ask({ "@type": "getBusinessChatLinkInfo", link_name });
      await this.openChat(info.chat_id, { draft: formatted(info.text) });
    },
    internalLinkTypeStickerSet: async (type) => {
      const name = type.sticker_set_name.trim();
      if (name === "") return;
      const set = await this.ask({ "@type": "searchStickerSet", name, ignore_cache: false });
      if (this.isStillHere()) void this.navigator.push("stickerSet", { setId: BigInt(set.id) });
    },
    internalLinkTypeSearch: async () => void this.navigator.push("search", {}),
    internalLinkTypeAuthenticationCode: async (type) => {
      await this.ask({ "@type": "checkAuthenticationCode", code: type.code });
    },
    internalLinkTypeProxy: async (type) => {
      if (type.proxy) await this.services.offerProxy(ProxyConfig.fromTdProxy(type.proxy));
      else showToast("proxyAddFailed");
    },
    internalLinkTypeSettings: async (type) => {
      const name = (TdJson.str(type.section, "subsection") ?? "").toLowerCase();
      const isData = type.section?.["@type"] === "settingsSectionDataAndStorage";
      const isProxy = isData && name.startsWith("proxy");
      if (!isProxy) showToast("linkHandlerUnsupportedTelegramLink");
      else if (name === "proxy/add-proxy") await this.navigator.push("proxyEdit", {});
      else await this.navigator.push("proxySettings", {});
    },
    internalLinkTypeQrCodeAuthentication: async (_, link) => {
      const isMeant = await confirmDialog({
        title: "loginQrCodeTitle",
        message: "linkHandlerQrLoginWarning",
        asker: "other",
      });
      if (!isMeant) return;
      await this.tell(async () => {
        await this.ask({ "@type": "confirmQrCodeAuthentication", link });
        showToast("privacyLoginQrAccepted");
      });
    },
    // Opening one takes as long as it is open; whatever hinders it says so itself.
    internalLinkTypeMainWebApp: async (type) => {
      void this.services.miniApps.openMainOf(type.bot_username, type.start_parameter);
    },
    internalLinkTypeWebApp: async (type) => {
      const { bot_username, web_app_short_name, start_parameter } = type;
      void this.services.miniApps.openNamed(bot_username, web_app_short_name, start_parameter);
    },
  };

  private async openPlain(link: string): Promise<boolean> {
    const target = readPlainLink(link);
    if (!target) return false;
    const isPrivate = "chatId" in target;
    try {
      if ("userId" in target) await this.openUser(target.userId);
      else if (isPrivate) await this.openChat(target.chatId, target);
      else await this.openPublicChat(target.username, undefined, target.messageId);
      return true;
    } catch (error) {
      // The web has neither private chats nor links that only programs know.
      if (!(error instanceof TdError) || !(isPrivate || /^tg:/i.test(link))) return false;
      if (isPrivate) showToast("linkHandlerMembersOnly");
      else showFailure(error);
      return true;
    }
  }

  private async openPublicChat(username: string, draft?: FormattedText, messageId?: number): Promise<void> {
    const chat = await this.ask({ "@type": "searchPublicChat", username });
    await this.openChat(chat.id, { messageId, draft });
  }

  private async openUser(user_id: number | undefined): Promise<void> {
    if (!user_id) throw new TdError(404, "User not found");
    const chat = await this.ask({ "@type": "createPrivateChat", user_id, force: false });
    await this.openChat(chat.id);
  }

  /** Puts the text behind what the user may have begun to write there. */
  private async openChat(
    chatId: number | undefined,
    { messageId, topicId, draft, startParameter }: ChatEntrance = {},
  ): Promise<void> {
    if (!chatId) throw new TdError(404, "Chat not found");
    if (draft && draft.text.trim() !== "") {
      Writing.of(this.account, chatId, topicId).add(composedText(draft));
    }
    const { title } = await this.ask({ "@type": "getChat", chat_id: chatId });
    if (this.isStillHere() && this.td.isActive)
      void this.navigator.push("chat", {
        chatId,
        topicId,
        title,
        messageId,
        startParameter,
      });
  }

  private async startBot(type: td.internalLinkTypeBotStart): Promise<void> {
    const { chatId, botId } = await this.findBot(type.bot_username);
    if (!botId) return this.openChat(chatId);
    const { autostart, start_parameter: startParameter } = type;
    if (autostart) await this.sendStart(botId, chatId, startParameter);
    await this.openChat(chatId, autostart ? {} : { startParameter });
  }

  private async startBotInGroup(type: td.internalLinkTypeBotStartInGroup): Promise<void> {
    const { chatId: ownChatId, botId } = await this.findBot(type.bot_username);
    if (!botId) return this.openChat(ownChatId);
    if (!this.isStillHere()) return;
    const chosen = await this.navigator.push("chatPicker", { titleKey: "linkHandlerAddBot" });
    if (!chosen) return;
    const { chatId } = chosen.chat;
    await this.tell(async () => {
      if (type.start_parameter !== "") await this.sendStart(botId, chatId, type.start_parameter);
      else {
        await this.addMember(botId, chatId);
        const start = contents.text({ text: `/start@${type.bot_username}`, entities: [] });
        await ChatOutbox.of(this.account, chatId).add(newEntry(this.account.td.clock, [{ content: start }]));
      }
      await this.openChat(chatId);
    });
  }

  private async addMember(user_id: number, chat_id: number): Promise<void> {
    await allTold([this.ask({ "@type": "addChatMember", chat_id, user_id })]);
  }

  /** Links to bots may name anybody: then there is no `botId`. */
  private async findBot(username: string) {
    const { id: chatId, type } = await this.ask({ "@type": "searchPublicChat", username });
    const userId = TdJson.integer(type, "user_id") ?? 0;
    return { chatId, botId: this.account.people.person(userId)?.isBot ? userId : undefined };
  }

  private async sendStart(bot_user_id: number, chat_id: number, parameter: string): Promise<void> {
    await this.ask({ "@type": "sendBotStartMessage", bot_user_id, chat_id, parameter });
  }

  private async joinChat(invite_link: string): Promise<void> {
    const info = await this.ask({ "@type": "checkChatInviteLink", invite_link });
    if (info.chat_id) return this.openChat(info.chat_id);
    const title = TDParse.plainName(info.title) || AppStrings.t("linkHandlerGroupLabel");
    if (!this.isStillHere() || !(await asksToJoin(title, this.td))) return;
    await this.tell(async () => {
      const result = await this.ask({ "@type": "joinChatByInviteLink", invite_link }).catch((refusal) => {
        // Another device was quicker.
        if (TdError.saysDone(refusal)) return this.ask({ "@type": "checkChatInviteLink", invite_link });
        throw refusal;
      });
      const chatId = TdJson.integer(result, "chat_id");
      if (chatId) await this.openChat(chatId);
      else if (result["@type"] === "chatJoinResultDeclined") throw new TdError(0, declinedJoining);
      else showToast("chatJoinRequestSent", this.td);
    });
  }

  private async joinFolder(invite_link: string): Promise<void> {
    const info = await this.ask({ "@type": "checkChatFolderInviteLink", invite_link });
    const title =
      TDParse.plainName(info.chat_folder_info.name.text.text) || AppStrings.t("chatInfoChatFolders");
    if (!this.isStillHere() || !(await asksToJoin(title, this.td))) return;
    await this.tell(async () => {
      const { missing_chat_ids: chat_ids } = info;
      await this.ask({ "@type": "addChatFolderByInviteLink", invite_link, chat_ids });
      if (this.isStillHere()) this.navigator.popToRoot();
    });
  }

  /** Once the user has agreed to something, a refusal is said and the link isn't tried in other ways. */
  private async tell(work: () => Promise<unknown>): Promise<void> {
    try {
      await work();
    } catch (error) {
      showFailure(error, "chatDeleteActionsFailed");
    }
  }

  private ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K>> {
    return this.td.query(request);
  }
}

const formatted = (text: td.formattedText | undefined): FormattedText => ({
  text: text?.text ?? "",
  entities: TDParse.textEntities(text),
});

function asksToJoin(name: string, owner: TdAccount): Promise<boolean> {
  return confirmDialog({
    title: "linkHandlerJoin",
    message: AppStrings.t("linkHandlerJoinNamedGroupQuestion", { value1: named(name) }),
    owner,
    confirmText: "linkHandlerJoin",
    asker: "other",
  });
}
