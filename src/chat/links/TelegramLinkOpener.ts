import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { pageView } from "../../navigation/pageViews.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";
import { TDParse } from "../../records/TDParse.ts";
import { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../../tdlib/TdObject.ts";
import { ChatRequests } from "../model/ChatRequests.ts";
import { composedText } from "../model/sending/composedText.ts";
import { returnToDraft } from "../model/sending/returnToDraft.ts";
import { SendQueue } from "../model/sending/SendQueue.ts";
import { showFailure } from "../showFailure.ts";
import { readPlainLink } from "./telegramLinks.ts";

/** Acts on one kind of link; false when it can't be followed inside the program. */
type Road = (type: TdObject, link: string) => Promise<boolean | void>;

/** Follows links of Telegram's own inside the program. */
export class TelegramLinkOpener {
  constructor(
    private readonly navigator: Navigator,
    private readonly client: TdClient,
  ) {}

  /** False when the link is better opened elsewhere. */
  async open(link: string): Promise<boolean> {
    const proxy = ProxyConfig.fromTelegramUrl(link);
    if (proxy) {
      await this.offerProxy(proxy);
      return true;
    }
    try {
      const type = await this.ask({ "@type": "getInternalLinkType", link });
      const road = this.roads[TdJson.type(type) ?? ""];
      if (road && (await road(type, link)) !== false) return true;
    } catch {
      // What the link says by itself may still do.
    }
    return this.openPlain(link);
  }

  private readonly roads: Readonly<Record<string, Road>> = {
    internalLinkTypePublicChat: (type) =>
      this.openPublicChat(text(type, "chat_username"), plain(type, "draft_text")),
    internalLinkTypeDirectMessagesChat: (type) => this.openPublicChat(text(type, "channel_username")),
    internalLinkTypeMessage: async (_, url) => {
      const info = await this.ask({ "@type": "getMessageLinkInfo", url });
      const message = TdJson.obj(info, "message") ?? {};
      await this.openChat(TdJson.integer(info, "chat_id"), TdJson.integer(message, "id"));
    },
    internalLinkTypeUserPhoneNumber: async (type) => {
      const phone_number = text(type, "phone_number");
      const user = await this.ask({ "@type": "searchUserByPhoneNumber", phone_number, only_local: false });
      await this.openUser(TdJson.integer(user, "id"));
    },
    internalLinkTypeUserToken: async (type) => {
      const user = await this.ask({ "@type": "searchUserByToken", token: text(type, "token") });
      await this.openUser(TdJson.integer(user, "id"));
    },
    internalLinkTypeSavedMessages: async () => {
      const me = await this.ask({ "@type": "getOption", name: "my_id" });
      await this.openUser(Number(me.value));
    },
    internalLinkTypeChatInvite: (type, link) => this.joinChat(text(type, "invite_link") || link),
    internalLinkTypeChatFolderInvite: (type, link) => this.joinFolder(text(type, "invite_link") || link),
    internalLinkTypeBotStart: (type) => this.startBot(type),
    internalLinkTypeBotStartInGroup: (type) => this.startBotInGroup(type),
    internalLinkTypeMessageDraft: async (type) => {
      const draft = formatted(type, "text");
      if (draft.text.trim() === "") return;
      const chatId = await this.chooseChat("topicChatShare");
      if (chatId !== undefined) await this.openChat(chatId, undefined, draft);
    },
    internalLinkTypeBusinessChat: async (type) => {
      const link_name = text(type, "link_name").trim();
      const info = await this.ask({ "@type": "getBusinessChatLinkInfo", link_name });
      await this.openChat(TdJson.integer(info, "chat_id"), undefined, formatted(info, "text"));
    },
    internalLinkTypeStickerSet: async () => false,
    internalLinkTypeSearch: async () => void this.navigator.push("search", {}),
    internalLinkTypeAuthenticationCode: async (type) => {
      await this.ask({ "@type": "checkAuthenticationCode", code: text(type, "code") });
    },
    internalLinkTypeProxy: async (type) => {
      const proxy = TdJson.obj(type, "proxy");
      if (proxy) await this.offerProxy(ProxyConfig.fromTdProxy(proxy));
      else showToast("proxyAddFailed");
    },
    internalLinkTypeSettings: async (type) => {
      const section = TdJson.obj(type, "section") ?? {};
      const name = text(section, "subsection").toLowerCase();
      const isProxy = TdJson.type(section) === "settingsSectionDataAndStorage" && name.startsWith("proxy");
      if (!isProxy) showToast("linkHandlerUnsupportedTelegramLink");
      else if (name === "proxy/add-proxy") await this.navigator.push("proxyEdit", {});
      else await this.navigator.push("proxySettings", {});
    },
    internalLinkTypeQrCodeAuthentication: async (_, link) => {
      const isMeant = await confirmDialog({
        title: "loginQrCodeTitle",
        message: "linkHandlerQrLoginWarning",
        confirmText: "confirmOk",
      });
      if (isMeant) await this.tell(() => this.ask({ "@type": "confirmQrCodeAuthentication", link }));
    },
    internalLinkTypeMainWebApp: (type) => this.openMainWebApp(type),
  };

  private async openPlain(link: string): Promise<boolean> {
    const target = readPlainLink(link);
    try {
      if (!target) return false;
      if ("userId" in target) await this.openUser(target.userId);
      else if ("chatId" in target) await this.openChat(target.chatId, target.messageId);
      else await this.openPublicChat(target.username, undefined, target.messageId);
      return true;
    } catch {
      return false;
    }
  }

  private async openPublicChat(username: string, draft?: FormattedText, messageId?: number): Promise<void> {
    const chat = await this.ask({ "@type": "searchPublicChat", username });
    await this.openChat(TdJson.integer(chat, "id"), messageId, draft);
  }

  private async openUser(user_id: number | undefined): Promise<void> {
    if (!user_id) throw new TdError(404, "There is no such user");
    const chat = await this.ask({ "@type": "createPrivateChat", user_id, force: false });
    await this.openChat(TdJson.integer(chat, "id"));
  }

  /** Puts the text behind what the user may have begun to write there. */
  private async openChat(
    chatId: number | undefined,
    messageId?: number,
    draft?: FormattedText,
  ): Promise<void> {
    if (!chatId) throw new TdError(404, "There is no such chat");
    if (draft && draft.text.trim() !== "") {
      const requests = new ChatRequests(this.client);
      await returnToDraft(composedText(draft), chatId, requests, SendQueue.of(requests, chatId));
    }
    const chat = await this.ask({ "@type": "getChat", chat_id: chatId }).catch(() => ({}) as TdObject);
    if (!this.navigator.isDisposed)
      void this.navigator.push("chat", { chatId, title: text(chat, "title"), messageId });
  }

  private async startBot(type: TdObject): Promise<void> {
    const { chatId, userId } = await this.findBot(type);
    if (type.autostart === true && chatId && userId) await this.sendStart(userId, chatId, type);
    await this.openChat(chatId);
  }

  private async startBotInGroup(type: TdObject): Promise<void> {
    const { userId } = await this.findBot(type);
    const chatId = userId && (await this.chooseChat("chatPickerChooseChat"));
    if (!userId || !chatId) return;
    await this.tell(async () => {
      if (text(type, "start_parameter") !== "") await this.sendStart(userId, chatId, type);
      else {
        const start = { "@type": "formattedText", text: `/start@${text(type, "bot_username")}` } as const;
        await this.ask({
          "@type": "sendMessage",
          chat_id: chatId,
          input_message_content: { "@type": "inputMessageText", text: start },
        });
      }
      await this.openChat(chatId);
    });
  }

  private async openMainWebApp(type: TdObject): Promise<boolean> {
    const { chatId, userId, title } = await this.findBot(type);
    if (!chatId || !userId || !pageView("mainWebApp")) return false;
    const startParameter = text(type, "start_parameter");
    void this.navigator.push("mainWebApp", { botUserId: userId, chatId, title, startParameter });
    return true;
  }

  private async findBot(type: TdObject) {
    const chat = await this.ask({ "@type": "searchPublicChat", username: text(type, "bot_username") });
    const userId = TdJson.integer(TdJson.obj(chat, "type") ?? {}, "user_id");
    return { chatId: TdJson.integer(chat, "id"), userId, title: text(chat, "title") };
  }

  private async sendStart(bot_user_id: number, chat_id: number, type: TdObject): Promise<void> {
    const parameter = text(type, "start_parameter");
    await this.ask({ "@type": "sendBotStartMessage", bot_user_id, chat_id, parameter });
  }

  private async joinChat(invite_link: string): Promise<void> {
    const info = await this.ask({ "@type": "checkChatInviteLink", invite_link });
    const known = TdJson.integer(info, "chat_id");
    if (known) return this.openChat(known);
    if (!(await asksToJoin(text(info, "title") || AppStrings.t("linkHandlerGroupLabel")))) return;
    await this.tell(async () => {
      const result = await this.ask({ "@type": "joinChatByInviteLink", invite_link });
      const chatId = TdJson.integer(result, "chat_id");
      if (chatId) await this.openChat(chatId);
      else if (result["@type"] === "chatJoinResultDeclined")
        throw new TdError(0, "The request to join was declined");
      else showToast("chatJoinRequestSent");
    });
  }

  private async joinFolder(invite_link: string): Promise<void> {
    const info = await this.ask({ "@type": "checkChatFolderInviteLink", invite_link });
    const name = TdJson.obj(TdJson.obj(info, "chat_folder_info") ?? {}, "name") ?? {};
    const title = formatted(name, "text").text || AppStrings.t("chatInfoChatFolders");
    if (!(await asksToJoin(title))) return;
    await this.tell(async () => {
      const chat_ids = TdJson.integerArray(info, "missing_chat_ids") ?? [];
      await this.ask({ "@type": "addChatFolderByInviteLink", invite_link, chat_ids });
      this.navigator.popToRoot();
    });
  }

  private async chooseChat(titleKey: string): Promise<number | undefined> {
    return (await this.navigator.push("chatPicker", { titleKey }))?.chat.chatId;
  }

  private async offerProxy(proxy: ProxyConfig): Promise<void> {
    const { offerProxy } = await import("../../settings/proxy/offerProxy.tsx");
    await offerProxy(this.client, proxy);
  }

  /** Once the user has agreed to something, a refusal is said and the link isn't tried in other ways. */
  private async tell(work: () => Promise<unknown>): Promise<void> {
    try {
      await work();
    } catch (error) {
      showFailure("chatDeleteActionsFailed", error);
    }
  }

  private ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdObject> {
    return this.client.query(request);
  }
}

const text = (object: TdObject, name: string): string => TdJson.str(object, name) ?? "";

const plain = (object: TdObject, name: string): FormattedText => ({
  text: text(object, name).trim(),
  entities: [],
});

function formatted(object: TdObject, name: string): FormattedText {
  const found = TdJson.obj(object, name) ?? {};
  return { text: text(found, "text"), entities: TDParse.textEntities(found) };
}

function asksToJoin(name: string): Promise<boolean> {
  return confirmDialog({
    title: "linkHandlerJoin",
    message: AppStrings.t("linkHandlerJoinNamedGroupQuestion", { value1: name }),
    confirmText: "linkHandlerJoin",
  });
}
