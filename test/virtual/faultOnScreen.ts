import { walkStart } from "./ownMessages.ts";
import { arrived, isForwarded, textOf } from "./shown.ts";
import type { Walk } from "./Walk.ts";
import { wordsIn } from "./Words.ts";

/** What the open chat shows wrongly. */
export function faultOnScreen({ model, machine, place, words }: Walk): string | undefined {
  if (!model) return undefined;
  const shown = model.messages
    .filter((one) => one.isOutgoing && one.date >= walkStart && !isForwarded(one))
    .flatMap((one) => [...new Set(wordsIn(textOf(one)))]);
  const [twin] = words
    .in(shown.filter((word, index) => shown.indexOf(word) !== index).join())
    .filter((word) => !word.isRepeated && !words.isContested(word));
  if (twin) return `Shown twice: ${twin.text}`;
  const { scheduled } = machine.worldOf(place.user).chats.get(model.chatId);
  const early = arrived(model).find(({ id }) => scheduled.has(id));
  return early && `Shown as sent before its time: ${early.text}`;
}
