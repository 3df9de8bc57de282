import type { CheckChatUsernameResult } from "../../protocol/generated/td.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Disposable } from "../base/Disposable.ts";
import { startWait } from "../base/passedTime.ts";
import { refusalText } from "../l10n/refusalText.ts";
import type { Account } from "../models/Account.ts";
import { TdError } from "../tdlib/TdError.ts";

interface UsernameState {
  readonly kind: "checking" | "available" | "unavailable";
  /** A key, or a text that is shown as it is. */
  readonly text: string;
}

const checkAfterMs = 450;
const shortestUsername = 5;

const checking: UsernameState = { kind: "checking", text: "createChannelUsernameChecking" };
const available: UsernameState = { kind: "available", text: "createChannelUsernameAvailable" };
const unavailable: UsernameState = { kind: "unavailable", text: "createChannelUsernameUnavailable" };

/** How people come into a new channel: by a public username, or only by an invite link. */
export class ChannelAddress extends ChangeNotifier {
  isPublic = false;
  /** As it was typed. */
  username = "";
  state: UsernameState | undefined;
  isSaving = false;
  private saved = "";
  private wait: Disposable | undefined;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly chatId: number,
  ) {
    super();
  }

  override dispose(): void {
    this.wait?.dispose();
    super.dispose();
  }

  choose(isPublic: boolean): void {
    this.isPublic = isPublic;
    this.check();
  }

  setUsername(username: string): void {
    this.username = username;
    this.check();
  }

  /** Fails with what the user must hear when Telegram refuses. */
  async save(): Promise<void> {
    const username = this.isPublic ? this.plainName : "";
    if (username === this.saved) return;
    const group = this.account.people.group(this.chatId);
    this.setSaving(true);
    try {
      await this.account.td.query({
        "@type": "setSupergroupUsername",
        supergroup_id: group?.id ?? 0,
        username,
      });
      this.saved = username;
    } finally {
      this.setSaving(false);
    }
  }

  /** The invite link, made if there is none yet. */
  async loadInviteLink(): Promise<string> {
    const { td, people } = this.account;
    const info = await people.loadGroupInfo(this.chatId);
    if (info?.invite_link?.invite_link) return info.invite_link.invite_link;
    const made = await td.query({
      "@type": "createChatInviteLink",
      chat_id: this.chatId,
      name: "",
      expiration_date: 0,
      member_limit: 0,
      creates_join_request: false,
    });
    return made.invite_link;
  }

  /** Whether nothing speaks against saving, as far as one knows. */
  get canSave(): boolean {
    return !this.isPublic || (this.plainName !== "" && this.state?.kind !== "unavailable");
  }

  /** A name stands there that the channel doesn't have. */
  get isWritten(): boolean {
    return this.isPublic && this.plainName !== "" && this.plainName !== this.saved;
  }

  private get plainName(): string {
    return this.username.replaceAll("@", "").trim();
  }

  private check(): void {
    this.wait?.dispose();
    const name = this.plainName;
    if (!this.isPublic || name === "") this.state = undefined;
    else if (name === this.saved) this.state = available;
    else if (name.length < shortestUsername) this.state = unavailable;
    else {
      this.state = checking;
      this.wait = startWait(checkAfterMs, () => this.ask(name));
    }
    this.notifyListeners();
  }

  private async ask(username: string): Promise<void> {
    let wait = 0;
    const state = await this.account.td
      .query({ "@type": "checkChatUsername", chat_id: this.chatId, username })
      .then(stateOf, (error): UsernameState => {
        if (error instanceof TdError) wait = error.retryAfter;
        return { kind: "unavailable", text: refusalText(error) };
      });
    // The user may have typed on meanwhile.
    if (username !== this.plainName || this.state !== checking || this.isDisposed) return;
    this.state = state;
    if (wait > 0) this.wait = startWait(wait * 1000, () => this.check());
    this.notifyListeners();
  }

  private setSaving(isSaving: boolean): void {
    this.isSaving = isSaving;
    this.notifyListeners();
  }
}

function stateOf(result: CheckChatUsernameResult): UsernameState {
  switch (result["@type"]) {
    case "checkChatUsernameResultOk":
      return available;
    case "checkChatUsernameResultPublicChatsTooMany":
      return { kind: "unavailable", text: "createGroupTooManyPublic" };
    default:
      return unavailable;
  }
}
