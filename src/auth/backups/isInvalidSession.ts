import { TdSessionRestoreException } from "../../tdlib/session/TdSessionRestoreException.ts";

const signs = [
  "session is invalid",
  "has been revoked",
  "requires reauthorization",
  "not authorized",
  "request aborted",
  "authorizationstatewaitphonenumber",
];

/** Whether Telegram no longer knows the session, so that trying again can't help. */
export function isInvalidSession(error: unknown): boolean {
  if (error instanceof TdSessionRestoreException) return true;
  const text = String(error).toLowerCase();
  return signs.some((sign) => text.includes(sign));
}
