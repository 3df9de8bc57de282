import { debugLog } from "../base/debugLog.ts";
import { mediaKeys } from "../media/sound/mediaKeys.ts";
import { fileAddress } from "../platform/fileAddress.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** What rings later than this belongs to nothing that the user sees. */
const longestMs = 5000;

let last: HTMLAudioElement | undefined;

/** Plays a notification sound that the user keeps at Telegram, once its file is here. */
export async function playSavedSound(td: Pick<TdAccount, "query">, id: string): Promise<void> {
  const begun = performance.now();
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
    if (performance.now() - begun > longestMs || mediaKeys.isQuiet) return;
    last?.pause();
    last = new Audio(fileAddress(local.path));
    await last.play();
  } catch (error) {
    debugLog(`The notification's sound can't be played: ${error}`);
  }
}
