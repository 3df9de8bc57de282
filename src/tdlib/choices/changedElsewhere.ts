/** Not Telegram's refusal: somebody changed the same thing before the user's choice could be sent. Theirs stands. */
export const changedElsewhere = "CHANGED_ELSEWHERE";
