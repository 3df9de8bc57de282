export interface LocalNotification {
  /** A newer notification with the same id takes its place. */
  readonly id: string;
  readonly title: string;
  readonly body: string;
  /** Comes back when the user taps the notification. */
  readonly payload: string;
  /** Without the machine's own sound. */
  readonly isSilent: boolean;
  /** Other words for what was told: it only changes where it still stands. */
  readonly isChange?: boolean;
}

/** How the machine tells the user something while nobody looks at the program. */
export interface LocalNotifications {
  /** False when the user or the system doesn't want any. */
  requestPermission(): Promise<boolean>;
  /** Fails with a `NotificationsRefusedError` when they were switched off meanwhile. */
  show(notification: LocalNotification): void;
  remove(id: string): void;
  onTap: (payload: string) => void;
}

export class NotificationsRefusedError extends Error {
  override readonly name = "NotificationsRefusedError";
}
