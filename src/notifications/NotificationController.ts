import type * as td from "../../protocol/generated/td.ts";
import { debugLog } from "../base/debugLog.ts";
import { reportError } from "../base/reportError.ts";
import { telegramText } from "../l10n/telegramText.ts";
import type { ChatDeepLinkController } from "../navigation/ChatDeepLinkController.ts";
import type { LifecycleState } from "../platform/AppLifecycle.ts";
import { TDParse } from "../records/TDParse.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import { type LocalNotifications, NotificationsRefusedError } from "./LocalNotifications.ts";

const nameless = "Zelk";
const largestId = 2 ** 31 - 1;

interface NotificationServices {
  readonly client: Pick<TdClient, "query" | "subscribe">;
  readonly notifications: LocalNotifications;
  readonly deepLinks: Pick<ChatDeepLinkController, "openChat">;
  readonly keywords: { matches(text: string): boolean };
  readonly lifecycle: () => LifecycleState;
  readonly lock: Pick<AppLockController, "decoyMode">;
}

/** Tells of new messages while nobody looks at the program, and opens the chat when the user taps one. */
export class NotificationController {
  private isStarted = false;
  private isEnabled = true;
  private lastId = 0;

  constructor(private readonly services: NotificationServices) {}

  async start(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    const { client, notifications } = this.services;
    notifications.onTap = (payload) => void this.open(payload).catch(reportError);
    client.subscribe().listen((update) => {
      if (update["@type"] === "updateNewMessage") this.handle(update.message).catch(reportError);
    });
    await this.requestPermissions();
  }

  async requestPermissions(): Promise<void> {
    try {
      this.isEnabled = await this.services.notifications.requestPermission();
    } catch (error) {
      this.isEnabled = false;
      debugLog(`Local notification permission request failed: ${error}`);
    }
  }

  private async handle(message: td.message): Promise<void> {
    const { notifications, keywords, lifecycle, lock } = this.services;
    if (!this.isEnabled || lifecycle() === "resumed" || lock.decoyMode) return;
    if (message.is_outgoing) return;
    const chat = await this.chat(message.chat_id);
    if (!chat || TDParse.isMuted(chat)) return;
    const body = TDParse.messageText(message.content).replaceAll("\n", " ").trim();
    const shown = body || telegramText("chatSearchMessageResultLabel");
    if (keywords.matches(shown)) return;
    this.lastId = this.lastId === largestId ? 0 : this.lastId + 1;
    try {
      notifications.show({
        id: this.lastId,
        title: chat.title || nameless,
        body: shown,
        payload: JSON.stringify({ chat_id: message.chat_id, message_id: message.id }),
      });
    } catch (error) {
      if (error instanceof NotificationsRefusedError) this.isEnabled = false;
      debugLog(`Local notification display failed: ${error}`);
    }
  }

  /** The user may have switched to an account that doesn't know the chat: then there is nothing to open. */
  private async open(payload: string): Promise<void> {
    const target = TdJson.decode<{ chat_id: number; message_id: number }>(payload);
    const chat = target && (await this.chat(target.chat_id));
    if (!chat) return;
    const title = chat.title || nameless;
    this.services.deepLinks.openChat({ chatId: chat.id, messageId: target.message_id, title });
  }

  private chat(chatId: number): Promise<td.chat | null> {
    return this.services.client.query<"getChat">({ "@type": "getChat", chat_id: chatId }).catch(() => null);
  }
}
