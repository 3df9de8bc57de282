/** Telegram's ids for notification sounds that aren't files. */
export const NotificationSound = { none: "0", usual: "-1" } as const;
