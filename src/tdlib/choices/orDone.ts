import { TdError } from "../TdError.ts";

/**
 * TDLib gives up after half a minute of errors, though Telegram may have done what it was asked. So what can be seen there
 * is looked at before anybody hears of a failure.
 */
export async function orDone(request: Promise<unknown>, isDone: () => Promise<boolean>): Promise<void> {
  try {
    await request;
  } catch (error) {
    const isUnsure = error instanceof TdError && error.isPassing;
    if (!isUnsure || !(await isDone().catch(() => false))) throw error;
  }
}
