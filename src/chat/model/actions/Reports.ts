import type { BlockedPeople } from "../../../people/BlockedPeople.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { senderOf } from "./senderOf.ts";

/** A reason that Telegram offers for a report. */
export interface ReportReason {
  readonly id: string;
  readonly text: string;
}

/** Asks the user and reports with the reason. False when nothing was chosen, which ends the report. */
export type ChooseReason = (
  title: string,
  reasons: readonly ReportReason[],
  report: (reason: ReportReason) => Promise<boolean>,
) => Promise<boolean>;

const explanation = "Objectionable or abusive content reported from Zelk.";
/** Telegram asks from general to particular. */
const mostQuestions = 5;

export class Reports {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly blocked: BlockedPeople,
  ) {}

  /**
   * False when the user chose no reason. Fails unless Telegram says that it took the report. Where nobody is asked, it
   * gets no more than the first of its reasons.
   */
  report(message: ChatMessage, choose?: ChooseReason): Promise<boolean> {
    return choose ? this.ask(message, choose, "", mostQuestions) : this.ask(message, firstReason, "", 2);
  }

  private async ask(
    message: ChatMessage,
    choose: ChooseReason,
    option_id: string,
    questionsLeft: number,
  ): Promise<boolean> {
    const reply = await this.td.query({
      "@type": "reportChat",
      chat_id: this.state.chatId,
      option_id,
      message_ids: [message.id],
      text: explanation,
    });
    if (reply["@type"] === "reportChatResultOk") return true;
    if (reply["@type"] !== "reportChatResultOptionRequired" || questionsLeft <= 1)
      throw new TdError(0, "REPORT_NOT_ACCEPTED");
    const reasons = (TdJson.objects(reply, "options") ?? []).map((option) => ({
      id: TdJson.str(option, "id") ?? "",
      text: TdJson.str(option, "text") ?? "",
    }));
    return choose(TdJson.str(reply, "title") ?? "", reasons, ({ id }) =>
      this.ask(message, choose, id, questionsLeft - 1),
    );
  }

  /** Their messages are back when Telegram refuses, or when they are unblocked. */
  async block(message: ChatMessage): Promise<void> {
    await this.blocked.choose(senderOf(message), true);
  }

  async blockAndReport(message: ChatMessage): Promise<void> {
    await this.block(message);
    if (this.state.canBeReported) this.report(message).catch(() => {});
  }
}

const firstReason: ChooseReason = async (_title, [first], report) => first !== undefined && report(first);
