import type { ChatSummary } from "../../records/ChatSummary.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { ChatTable } from "./ChatTable.ts";
import { withMute } from "./withMute.ts";

type Switch = "pinned" | "muted" | "archived";
type Choice = PendingChoices<{ isOn: boolean }>;

/**
 * Pinning, muting and archiving, from wherever the user does it. The chat's row shows at once what was chosen. It goes
 * back when Telegram refuses, and the method fails.
 */
export class ChatSwitches {
  private readonly choices = new Map<string, Choice>();

  constructor(
    private readonly td: Pick<TdAccount, "preferences" | "query" | "whenUpToDate">,
    private readonly table: ChatTable,
  ) {}

  setPinned(chatId: number, isOn: boolean): Promise<void> {
    return this.choiceOf("pinned", chatId).choose({ isOn });
  }

  setMuted(chatId: number, isOn: boolean): Promise<void> {
    return this.choiceOf("muted", chatId).choose({ isOn });
  }

  setArchived(chatId: number, isOn: boolean): Promise<void> {
    return this.choiceOf("archived", chatId).choose({ isOn });
  }

  /** What waits for Telegram, also from an earlier run. The chat has to be known. */
  choiceOf(which: Switch, chatId: number): Choice {
    const name = `${which}/${chatId}` as const;
    const known = this.choices.get(name);
    if (known) return known;
    const tell = ({ isOn = false }) => this.tell(which, chatId, isOn);
    const choice: Choice = new PendingChoices(this.td, name, tell, which !== "muted");
    const show = () => this.table.choose(chatId, this.lookOf(which, chatId, choice.value.isOn));
    show();
    choice.addListener(show);
    this.choices.set(name, choice);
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
    const wasOn = this.isOn(which, chatId);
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
      // TDLib may have told of the change already, before it heard from Telegram. All other news stays.
      if (wasOn !== value && this.isOn(which, chatId) === value)
        this.table.change(chatId, this.lookOf(which, chatId, !value));
      throw error;
    }
  }

  /** As TDLib tells it. */
  private isOn(which: Switch, chatId: number): boolean {
    const told = this.table.told(chatId);
    if (which === "archived") return (told?.archiveOrder ?? 0n) > 0n;
    return (which === "pinned" ? told?.isPinned : told?.isMuted) ?? false;
  }

  private async tellPinned(chatId: number, isPinned: boolean): Promise<void> {
    await this.td.query({
      "@type": "toggleChatIsPinned",
      chat_list: { "@type": this.isOn("archived", chatId) ? "chatListArchive" : "chatListMain" },
      chat_id: chatId,
      is_pinned: isPinned,
    });
  }

  private async tellMuted(chatId: number, isMuted: boolean): Promise<void> {
    const { notification_settings } = await this.td.query({ "@type": "getChat", chat_id: chatId });
    await this.td.query({
      "@type": "setChatNotificationSettings",
      chat_id: chatId,
      notification_settings: withMute(notification_settings, isMuted, this.table.isKindMuted(chatId)),
    });
  }
}
