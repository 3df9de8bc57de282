import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { debugLog } from "../../../base/debugLog.ts";
import type { Preferences } from "../../../platform/Preferences.ts";
import { PrefsMigration } from "../../../platform/PrefsMigration.ts";
import type { TdClient } from "../../../tdlib/TdClient.ts";
import { ProxyRescue, type RescueServices } from "./ProxyRescue.ts";

const enabledKey = "zelk.proxy.autoSwitch";
const patienceMs = 10_000;
const pauseMs = 30_000;

interface AutoSwitchServices extends RescueServices {
  readonly client: RescueServices["client"] & Pick<TdClient, "changes" | "subscribe">;
  readonly preferences: Preferences;
}

/** Looks for another proxy when the present one leads nowhere. */
export class ProxyAutoSwitch extends ChangeNotifier {
  private isEnabled: boolean;
  private isStarted = false;
  private rescue: ProxyRescue | null = null;
  private lastSwitchAt = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly services: AutoSwitchServices) {
    super();
    this.isEnabled = PrefsMigration.getBool(services.preferences, enabledKey) ?? false;
  }

  async ensureStarted(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    const { client } = this.services;
    client.subscribe().listen((update) => {
      if (update["@type"] === "updateConnectionState") this.follow();
    });
    client.changes.listen(() => this.follow());
    for (const change of ["online", "offline"]) window.addEventListener(change, () => this.follow());
    debugLog(`🌐 [Zelk] ProxyAutoSwitch started (enabled=${this.isEnabled})`);
    this.follow();
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  async setEnabled(value: boolean): Promise<void> {
    if (value === this.isEnabled) return;
    this.isEnabled = value;
    this.follow();
    this.notifyListeners();
    await this.services.preferences.set(enabledKey, value);
  }

  /** Waits while the connection hangs at the proxy, and no longer. */
  private follow(): void {
    const { client } = this.services;
    // A machine that wakes up may be without a network for long, which is no fault of the proxy.
    const mayBlameProxy = this.isEnabled && navigator.onLine;
    if (!mayBlameProxy) this.rescue?.dispose();
    const isStuck = mayBlameProxy && client.connectionState() === "connectionStateConnectingToProxy";
    if (!isStuck) {
      clearTimeout(this.timer);
      this.timer = undefined;
    } else if (!this.rescue) {
      const waitMs = Math.max(patienceMs, this.lastSwitchAt + pauseMs - performance.now());
      this.timer ??= setTimeout(() => void this.switch(), waitMs);
    }
  }

  private async switch(): Promise<void> {
    this.timer = undefined;
    this.lastSwitchAt = performance.now();
    // The user's own search comes first.
    if (!ProxyRescue.isRunning) {
      const rescue = new ProxyRescue(this.services, this.services.proxies.chosen ?? undefined);
      this.rescue = rescue;
      await rescue.run();
      this.rescue = null;
      debugLog(`🌐 [Zelk] proxy auto-switch: ${rescue.phase.kind}`);
    }
    this.follow();
  }
}
