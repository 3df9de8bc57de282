import { LatestChoice } from "../../base/LatestChoice.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { ChatTable } from "./ChatTable.ts";

const forever = 2_147_483_647;

type Switch = "pinned" | "muted" | "archived";

/**
 * Pinning, muting and archiving, from wherever the user does it. The chat's row shows at once what was chosen. It goes
 * back when Telegram refuses, and the method fails.
 */
export class ChatSwitches {
  private readonly choices = new Map<string, LatestChoice<boolean>>();

  constructor(
    private readonly td: Pick<TdAccount, "query">,
    private readonly table: ChatTable,
  ) {}

  setPinned(chatId: number, isPinned: boolean): Promise<void> {
    return this.choiceOf("pinned", chatId).choose(isPinned);
  }

  setMuted(chatId: number, isMuted: boolean): Promise<void> {
    return this.choiceOf("muted", chatId).choose(isMuted);
  }

  setArchived(chatId: number, isArchived: boolean): Promise<void> {
    return this.choiceOf("archived", chatId).choose(isArchived);
  }

  private choiceOf(which: Switch, chatId: number): LatestChoice<boolean> {
    const key = `${which} ${chatId}`;
    const known = this.choices.get(key);
    if (known) return known;
    const choice = new LatestChoice<boolean>(
      (value) => this.tell(which, chatId, value),
      (value) => {
        this.table.choose(chatId, this.lookOf(which, chatId, value));
        if (value === undefined) this.choices.delete(key);
      },
    );
    this.choices.set(key, choice);
    return choice;
  }

  /** What a switch changes of the chat's row; without a value it leaves that to TDLib. */
  private lookOf(which: Switch, chatId: number, value: boolean | undefined): Partial<ChatSummary> {
    if (which === "pinned") return { isPinned: value };
    if (which === "muted") return { isMuted: value };
    if (value === undefined) return { mainOrder: undefined, archiveOrder: undefined };
    const told = this.table.told(chatId);
    const order = told?.mainOrder || told?.archiveOrder || 1n;
    return value ? { mainOrder: 0n, archiveOrder: order } : { mainOrder: order, archiveOrder: 0n };
  }

  private async tell(which: Switch, chatId: number, value: boolean): Promise<void> {
    const before = this.table.told(chatId);
    try {
      if (which === "pinned") await this.tellPinned(chatId, value);
      else if (which === "muted") await this.tellMuted(chatId, value);
      else
        await this.td.query({
          "@type": "addChatToList",
          chat_id: chatId,
          chat_list: { "@type": value ? "chatListArchive" : "chatListMain" },
        });
    } catch (error) {
      // TDLib may have told of the change already, before it heard from Telegram.
      if (before) {
        const { isPinned, isMuted, mainOrder, archiveOrder } = before;
        const old = { pinned: { isPinned }, muted: { isMuted }, archived: { mainOrder, archiveOrder } };
        this.table.change(chatId, old[which]);
      }
      throw error;
    }
  }

  private async tellPinned(chatId: number, isPinned: boolean): Promise<void> {
    const isArchived = (this.table.told(chatId)?.archiveOrder ?? 0n) > 0n;
    await this.td.query({
      "@type": "toggleChatIsPinned",
      chat_list: { "@type": isArchived ? "chatListArchive" : "chatListMain" },
      chat_id: chatId,
      is_pinned: isPinned,
    });
  }

  /** Sound, previews and all the rest stay as they are. */
  private async tellMuted(chatId: number, isMuted: boolean): Promise<void> {
    const chat = await this.td.query({ "@type": "getChat", chat_id: chatId });
    await this.td.query({
      "@type": "setChatNotificationSettings",
      chat_id: chatId,
      notification_settings: {
        ...TdJson.obj(chat, "notification_settings"),
        "@type": "chatNotificationSettings",
        use_default_mute_for: false,
        mute_for: isMuted ? forever : 0,
      },
    });
  }
}
