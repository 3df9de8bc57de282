import { TDParse } from "../../../records/TDParse.ts";
import { orDone } from "../../../tdlib/choices/orDone.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** No options take the answer back. */
export function answerPoll(
  td: Pick<TdAccount, "query">,
  chat_id: number,
  message_id: number,
  optionIds: readonly number[],
): Promise<void> {
  const where = { chat_id, message_id };
  const isChosen = async () => {
    const message = TDParse.message(await td.query({ "@type": "getMessage", ...where }));
    const chosen = message?.poll?.options.filter((option) => option.isChosen) ?? [];
    return chosen.length === optionIds.length && chosen.every(({ id }) => optionIds.includes(id));
  };
  return orDone(td.query({ "@type": "setPollAnswer", ...where, option_ids: [...optionIds] }), isChosen);
}
