/*
 * Keeps two choices, one for mobile networks and one for Wi-Fi, on whether photos load in full.
 * They are read from the preferences at construction, and start() then follows network changes and
 * writes them to TDLib whenever an account becomes ready. A new choice is stored first, then sent
 * by apply(), and taken back if that fails. Listeners are told when a choice, the network or the
 * state of a run changes.
 */
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Disposable } from "../base/Disposable.ts";
import type { Platform } from "../platform/Platform.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { TdRequest } from "../tdlib/TdObject.ts";

/**
 * Where each choice is stored and what TDLib calls its network. "as const" keeps the strings as
 * literal types, so that they fit the preference keys and the request.
 */
const networks = {
  mobile: { key: "autoDownload.highResImages.mobile", type: { "@type": "networkTypeMobile" } },
  wifi: { key: "autoDownload.highResImages.wifi", type: { "@type": "networkTypeWiFi" } },
} as const;

type Network = keyof typeof networks;

/**
 * In bytes: 20971520.
 */
const largestPhoto = 20 * 1024 * 1024;

/**
 * Whether photos come in full by themselves. TDLib only keeps the choice: it is the views that fetch files, and obey it.
 * The choice is the program's: every account gets it.
 */
export class AutoDownloadMediaController extends ChangeNotifier {
  private subscriptions: Disposable[] = [];
  /**
   * Until findNetwork has its first answer, the choice for Wi-Fi counts.
   */
  private network: Network = "wifi";
  private readonly choices = { mobile: false, wifi: false };
  private applying = false;
  /**
   * Set by calls of apply() that come during a run. One flag is enough, since a single further run
   * sends whatever the choices are by then.
   */
  private mustRunAgain = false;

  constructor(
    private readonly client: Pick<TdClient, "query" | "subscribe">,
    private readonly platform: Pick<Platform, "channels" | "networkChanges" | "preferences">,
  ) {
    super();
    // A choice that was never stored is off.
    for (const network of ["mobile", "wifi"] as const)
      this.choices[network] = platform.preferences.getBool(networks[network].key) ?? false;
  }

  /** Before TDLib starts. */
  start(): void {
    void this.findNetwork();
    this.subscriptions = [
      this.platform.networkChanges.listen(() => void this.findNetwork()),
      this.client.subscribe().listen((update) => {
        if (update["@type"] !== "updateAuthorizationState") return;
        // Nobody waits for it, and the next start tries again.
        if (update.authorization_state["@type"] === "authorizationStateReady") this.apply().catch(() => {});
      }),
    ];
  }

  override dispose(): void {
    // The subscriptions end before the notifier does, so that later updates start no more work
    // here.
    for (const subscription of this.subscriptions) subscription.dispose();
    super.dispose();
  }

  get mobileHighResImages(): boolean {
    return this.choices.mobile;
  }

  get wifiHighResImages(): boolean {
    return this.choices.wifi;
  }

  /** For the network that the machine is in now. */
  get loadsLargePhotos(): boolean {
    return this.choices[this.network];
  }

  get isApplying(): boolean {
    return this.applying;
  }

  setMobileHighResImages(value: boolean): Promise<void> {
    return this.choose("mobile", value);
  }

  setWifiHighResImages(value: boolean): Promise<void> {
    return this.choose("wifi", value);
  }

  /** Writes both choices to TDLib. While that goes on, further calls lead to one more run after it. */
  async apply(): Promise<void> {
    if (this.applying) {
      this.mustRunAgain = true;
      return;
    }
    // Set before the first await, so that a call arriving meanwhile finds the run under way.
    this.applying = true;
    this.notifyListeners();
    // Waits for both answers even if one is a refusal. Promise.all would reject at the first one,
    // while the other request might still be out.
    const results = await Promise.allSettled([this.send("mobile"), this.send("wifi")]);
    this.applying = false;
    // Copied and cleared before the next run; left set, it would make each run start another.
    const runsAgain = this.mustRunAgain;
    this.mustRunAgain = false;
    this.notifyListeners();
    if (runsAgain) await this.apply();
    const failed = results.find((result) => result.status === "rejected");
    if (failed) throw failed.reason;
  }

  private async findNetwork(): Promise<void> {
    // If the platform can't tell, the network counts as Wi-Fi.
    const isMobile = await this.platform.channels["zelk/network"].isMobile().catch(() => false);
    this.network = isMobile ? "mobile" : "wifi";
    this.notifyListeners();
  }

  private async choose(network: Network, value: boolean): Promise<void> {
    // Kept for the way back, as change() overwrites it.
    const before = this.choices[network];
    // The same choice again causes neither a write nor a request.
    if (value === before) return;
    await this.change(network, value);
    try {
      await this.apply();
    } catch (error) {
      // Restores the stored preference too, not just the value in memory; the caller still gets
      // the error.
      await this.change(network, before);
      throw error;
    }
  }

  private async change(network: Network, value: boolean): Promise<void> {
    // The value changes before the first await, so getters and a run that starts meanwhile see it
    // at once. Listeners hear of it after it is stored.
    this.choices[network] = value;
    await this.platform.preferences.set(networks[network].key, value);
    this.notifyListeners();
  }

  private async send(network: Network): Promise<void> {
    // Read at sending, not handed in, so that a repeated run sends the latest choice.
    const isOn = this.choices[network];
    await this.client.query<"setAutoDownloadSettings">({
      "@type": "setAutoDownloadSettings",
      settings: photosOnly(isOn),
      type: networks[network].type,
    });
  }
}

/**
 * Only photos depend on the choice: on, they may have up to largestPhoto bytes; off, the limit is
 * 0 and automatic download is disabled altogether. Videos and other files keep a limit of 0 either
 * way.
 */
function photosOnly(isOn: boolean): TdRequest<"setAutoDownloadSettings">["settings"] {
  return {
    "@type": "autoDownloadSettings",
    is_auto_download_enabled: isOn,
    max_photo_file_size: isOn ? largestPhoto : 0,
    max_video_file_size: 0,
    max_other_file_size: 0,
    video_upload_bitrate: 0,
    preload_large_videos: false,
    preload_next_audio: false,
    preload_stories: false,
    use_less_data_for_calls: false,
  };
}
