import type { Written } from "../scheme/Tl.ts";
import type { ServerStickerSet } from "./ServerStickerSet.ts";
import { now } from "./time.ts";

const day = 86_400;

/** What the user set for the whole account. */
export class OwnSettings {
  /** By key; what was never set is open to everybody. */
  readonly privacy = new Map<string, Written<"Vector<PrivacyRule>">>();
  /** How the user is told of messages, for all chats of one kind: by the name that Telegram has for it. */
  readonly notifications = new Map<string, Omit<Written<"PeerNotifySettings">, "_">>();
  /** Users, the last one that was blocked first. */
  blocked: readonly number[] = [];
  /** Where else the account is signed in. */
  devices: readonly Written<"Authorization">[] = [];
  /** After how long without use a device is signed out. */
  inactiveDeviceDays = 180;
  /** After how many seconds messages vanish from new chats; 0 for never. */
  vanishAfter = 0;

  /** Those that the user has added, the newest first. */
  stickerSets: readonly ServerStickerSet[] = [];
  /** Ids of what was sent, the last one first. */
  recentStickers: readonly number[] = [];

  useSticker(id: number): void {
    this.recentStickers = [id, ...this.recentStickers.filter((one) => one !== id)];
  }

  addDevice(hash: number, device_model: string): void {
    const date = now() - hash * day;
    const device = {
      _: "authorization",
      hash,
      device_model,
      platform: "",
      system_version: "1",
      api_id: 2,
      app_name: "Telegram",
      app_version: "1",
      date_created: date,
      date_active: date,
      ip: "192.0.2.2",
      country: "Germany",
      region: "",
    } as const;
    this.devices = [...this.devices, device];
  }
}
