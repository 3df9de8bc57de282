import type { MusicPlayerController } from "../media/sound/MusicPlayerController.ts";
import { mediaKeys } from "../media/sound/mediaKeys.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";

/**
 * Music plays on while the program is locked, but the desktop doesn't say what it is. Whoever opens the program with
 * the decoy PIN finds none.
 */
export function guardSound(lock: AppLockController, music: MusicPlayerController): void {
  const follow = () => {
    mediaKeys.keepSecret(lock.locked || lock.decoyMode);
    if (lock.decoyMode) music.closeWidget();
  };
  lock.addListener(follow);
  follow();
}
