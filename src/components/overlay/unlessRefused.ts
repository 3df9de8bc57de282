import { delay } from "../../base/timing.ts";
import { showToast } from "./showToast.ts";

/** Nobody is kept waiting longer: Telegram may be out of reach. */
const patienceMs = 1500;

/**
 * For what a dialog or page asks of Telegram once its user is done. False when that fails or gives false, so that they can
 * put it right there. Without an answer it is true, too: the work goes on, and `onRefused` hears why it failed wherever the
 * user is by then.
 */
export async function unlessRefused(
  work: Promise<unknown>,
  onRefused: (error: unknown) => void,
): Promise<boolean> {
  const isTaken = work.then(
    (result) => result !== false,
    (error) => {
      onRefused(error);
      return false;
    },
  );
  const answer = await Promise.race([isTaken, delay(patienceMs)]);
  if (answer === undefined) showToast("momentsSending");
  return answer ?? true;
}
