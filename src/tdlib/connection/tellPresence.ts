import type { Listenable } from "../../base/ChangeNotifier.ts";
import { passedTime } from "../../base/passedTime.ts";
import { lifecycleState, listenToLifecycle } from "../../platform/AppLifecycle.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { TdClient } from "../TdClient.ts";

/** Who touches nothing for so long has gone away, though the window is still in front. */
const awayMs = 5 * 60_000;
const checkMs = 30_000;
/** While somebody is online, TDLib takes a connection for dead after seven seconds without an answer. */
const uploadMs = 4_000;
const touches = ["pointermove", "pointerdown", "wheel", "keydown"];

/**
 * Whoever works with the program is online for others, and their phone stays quiet. Only then TDLib looks after its
 * connection: it notices within seconds that one is dead, and else takes minutes. Telegram answers only to whole parts of a
 * file: on a slow line, whoever stayed online would send them again and again.
 */
export function tellPresence(
  client: Pick<TdClient, "shownAccount" | "changes" | "subscribe">,
  lock: Listenable & { readonly locked: boolean },
): void {
  let online: TdAccount | undefined;
  let lastTouch = passedTime();
  /** What is on its way up, and since when. */
  const uploads = new Map<number, number>();
  const isUploadSlow = () => [...uploads.values()].some((since) => passedTime() - since >= uploadMs);
  const follow = () => {
    // Anybody may stand before a locked program.
    const isThere = !lock.locked && lifecycleState() === "resumed" && passedTime() - lastTouch < awayMs;
    const next = isThere && !isUploadSlow() ? client.shownAccount : undefined;
    if (next === online) return;
    tell(online, false);
    tell(next, true);
    online = next;
  };
  for (const touch of touches) {
    const note = () => {
      lastTouch = passedTime();
      if (!online) follow();
    };
    window.addEventListener(touch, note, { capture: true, passive: true });
  }
  client.subscribe().listen((update) => {
    if (update["@type"] !== "updateFile") return;
    const { id, remote } = update.file;
    if (!remote.is_uploading_active) {
      if (uploads.delete(id)) follow();
    } else if (!uploads.has(id)) {
      uploads.set(id, passedTime());
      setTimeout(follow, uploadMs);
    }
  });
  listenToLifecycle(follow);
  client.changes.listen(() => {
    uploads.clear();
    follow();
  });
  lock.addListener(follow);
  setInterval(follow, checkMs);
  follow();
}

function tell(account: TdAccount | undefined, value: boolean): void {
  void account?.ask({
    "@type": "setOption",
    name: "online",
    value: { "@type": "optionValueBoolean", value },
  });
}
