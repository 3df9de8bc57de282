import type { Listenable } from "../../base/ChangeNotifier.ts";
import { passedTime } from "../../base/passedTime.ts";
import { lifecycleState, listenToLifecycle } from "../../platform/AppLifecycle.ts";
import { perAccount } from "../perAccount.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { TdClient } from "../TdClient.ts";
import { UploadPace } from "./UploadPace.ts";

/** Who touches nothing for so long has gone away, though the window is still in front. */
const awayMs = 5 * 60_000;
const checkMs = 30_000;
const touches = ["pointermove", "pointerdown", "wheel", "keydown"];

/**
 * Whoever works with the program is online for others, and their phone stays quiet. Only then TDLib looks after its
 * connections: it notices within seconds that one is dead, and else takes minutes. A slow upload it takes for dead, too, and
 * begins it again and again: so its user is away until it is there.
 */
export function tellPresence(
  client: Pick<TdClient, "accountOpened" | "changes" | "openAccounts" | "shownAccount">,
  lock: Listenable & { readonly locked: boolean },
): void {
  let online: TdAccount | undefined;
  let lastTouch = passedTime();
  const paceOf = perAccount((account: TdAccount) => new UploadPace(account, follow));
  const follow = () => {
    // Anybody may stand before a locked program.
    const isThere = !lock.locked && lifecycleState() === "resumed" && passedTime() - lastTouch < awayMs;
    const next = isThere && !paceOf(client.shownAccount).isSlow ? client.shownAccount : undefined;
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
  for (const account of client.openAccounts) paceOf(account);
  client.accountOpened.listen(paceOf);
  listenToLifecycle(follow);
  client.changes.listen(follow);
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
