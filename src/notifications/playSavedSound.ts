import { debugLog } from "../base/debugLog.ts";
import { fileAddress } from "../platform/fileAddress.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** Plays a notification sound that the user keeps at Telegram, once its file is here. */
export async function playSavedSound(td: Pick<TdAccount, "query">, id: string): Promise<void> {
  try {
    const { sound } = await td.query({
      "@type": "getSavedNotificationSound",
      notification_sound_id: id,
    });
    const { local } = await td.query({
      "@type": "downloadFile",
      file_id: sound.id,
      priority: 32,
      offset: 0,
      limit: 0,
      synchronous: true,
    });
    await new Audio(fileAddress(local.path)).play();
  } catch (error) {
    debugLog(`The notification's sound can't be played: ${error}`);
  }
}
