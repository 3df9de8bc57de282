import { appIconPictures } from "../components/icons/appIconPictures.ts";
import {
  type LocalNotification,
  type LocalNotifications,
  NotificationsRefusedError,
} from "./LocalNotifications.ts";

/** The browser's own notifications. They end with the window, so none can be tapped before the program runs. */
export class BrowserNotifications implements LocalNotifications {
  onTap: (payload: string) => void = () => {};

  async requestPermission(): Promise<boolean> {
    if (!("Notification" in globalThis)) return false;
    return (await Notification.requestPermission()) === "granted";
  }

  show({ id, title, body, payload }: LocalNotification): void {
    if (Notification.permission !== "granted") throw new NotificationsRefusedError("Notifications are off");
    const shown = new Notification(title, { body, tag: `message ${id}`, icon: appIconPictures.default });
    shown.onclick = () => {
      window.focus();
      shown.close();
      this.onTap(payload);
    };
  }
}
