import { useEffect, useState } from "react";
import type { textEntityTypeDateTime } from "../../../../protocol/generated/td.ts";
import { startWait } from "../../../base/passedTime.ts";
import { presentTime } from "../../../base/presentTime.ts";
import { lastingTimeText, markedTimeText } from "../../../l10n/markedTimeText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";

interface MarkedTimeProps {
  time: textEntityTypeDateTime;
  /** The writer's own. */
  words: string;
  className: string;
  format: string | undefined;
}

/** A time in a text, as the reader's clock has it; "in five minutes" goes on with it. */
export function MarkedTime({ time, words, className, format }: MarkedTimeProps) {
  useL10n();
  const shown = markedTimeText(time, words);
  const lasting = lastingTimeText(time, words);
  const [, redraw] = useState({});
  useEffect(() => {
    if (shown === lasting) return;
    const distance = Math.abs(time.unix_time * 1000 - presentTime());
    const wait = startWait(distance < 90_000 ? 1000 : 10_000, () => redraw({}));
    return () => wait.dispose();
  });
  return (
    <span className={className} data-format={format} data-copied={shown === lasting ? undefined : lasting}>
      {shown}
    </span>
  );
}
