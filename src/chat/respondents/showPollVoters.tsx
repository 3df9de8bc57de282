/*
 * Turns the poll options that got votes into tabs for the respondents sheet, and fetches the
 * voters of an option from TDLib page by page when its tab asks for them. A message without a
 * poll, or a poll without votes, opens nothing.
 */
import { classNames } from "../../base/classNames.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { senderId } from "../../records/senderId.ts";
import text from "../../theme/text.module.css";
import { EmojiText } from "../bubbles/cards/EmojiText.tsx";
import type { Respondent } from "../model/records/Respondent.ts";
import styles from "./showRespondents.module.css";
import { showRespondents } from "./showRespondents.tsx";

const mostVoters = 200;
const largestPage = 50;

/** Shows who gave which answer to a poll, beginning with one of them. */
export async function showPollVoters(
  account: Account,
  chatId: number,
  { id, poll }: ChatMessage,
  optionId: number,
): Promise<void> {
  const options = poll?.options.filter(({ voterCount }) => voterCount > 0) ?? [];
  const responses = options.map((option) => ({
    key: option.id,
    label: (
      <>
        <span className={classNames(text.oneLine, styles.answer)}>
          <EmojiText {...option.text} />
        </span>
        {option.voterCount}
      </>
    ),
    load: () => voters(account, chatId, id, option.id),
  }));
  if (poll && options.length > 0) await showRespondents(poll.question.text, responses, optionId);
}

async function voters(
  { td, people }: Account,
  chat_id: number,
  message_id: number,
  option_id: number,
): Promise<readonly Respondent[]> {
  const found: Respondent[] = [];
  // The next page starts where the found voters end: with full pages, 120 voters take the offsets
  // 0, 50 and 100 until total_count is reached, and 400 voters stop after four pages at 200.
  while (found.length < mostVoters) {
    const page = await td.query({
      "@type": "getPollVoters",
      chat_id,
      message_id,
      option_id,
      offset: found.length,
      limit: largestPage,
    });
    for (const { voter_id, date } of page.voters) {
      const voter = senderId(voter_id);
      found.push({ name: people.nameOf(voter), photo: people.party(voter)?.photo, date });
    }
    // An empty page has to end the loop as well: the offset would stay the same, and the same page
    // would be asked for again.
    if (page.voters.length === 0 || found.length >= page.total_count) break;
  }
  return found;
}
