import { appIconPictures } from "../components/icons/appIconPictures.ts";
import {
  type LocalNotification,
  type LocalNotifications,
  NotificationsRefusedError,
} from "./LocalNotifications.ts";

/** The browser's own notifications. They end with the page, so none can be tapped before the program runs. */
export class BrowserNotifications implements LocalNotifications {
  onTap: (payload: string) => void = () => {};
  private readonly shown = new Map<string, Notification>();

  async requestPermission(): Promise<boolean> {
    if (!("Notification" in globalThis)) return false;
    // The browser leaves them there, but they would lead nowhere, and stay when their messages are read.
    window.addEventListener("pagehide", this.closeAll);
    return (await Notification.requestPermission()) === "granted";
  }

  show({ id, title, body, payload, isSilent, isChange = false }: LocalNotification): void {
    if (Notification.permission !== "granted") throw new NotificationsRefusedError("Notifications are off");
    // The user has closed it.
    if (isChange && !this.shown.has(id)) return;
    // Without "renotify" the browser exchanges the text without showing it.
    const icon = appIconPictures.default;
    const options = { body, tag: id, renotify: !isChange, silent: isSilent, icon };
    const shown = new Notification(title, options);
    this.shown.set(id, shown);
    shown.onclose = () => {
      if (this.shown.get(id) === shown) this.shown.delete(id);
    };
    shown.onclick = () => {
      window.focus();
      shown.close();
      this.onTap(payload);
    };
  }

  remove(id: string): void {
    this.shown.get(id)?.close();
    this.shown.delete(id);
  }

  private readonly closeAll = () => {
    for (const notification of this.shown.values()) notification.close();
  };
}
