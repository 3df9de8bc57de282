/*
 * Keeps the shared `packTexts` filled with the strings of one language pack. A new choice, a
 * changed program language, a retry and an update without strings all lead to `refresh`, which
 * lets one `load` run at a time. `load` sets TDLib's options, fetches the offered packs, picks one
 * and replaces `packTexts.value`. Updates that bring strings change the texts directly, without a
 * load. Until `start` has subscribed, `refresh` does nothing and choices are merely remembered.
 */
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { delay, TimeoutError, withTimeout } from "../../base/timing.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../../tdlib/TdObject.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { deviceLocale } from "../deviceLocale.ts";
import { isSameLocale, type Locale } from "../Locale.ts";
import { refusalText } from "../refusalText.ts";
import { optionFor } from "../supportedLocales.ts";
import { glossaries, glossaryPacks } from "./glossaryPacks.ts";
import { packForLocale } from "./packForLocale.ts";
import { packTexts } from "./packTexts.ts";
import { readPackStrings } from "./readPackStrings.ts";
import { TelegramLanguagePackOption } from "./TelegramLanguagePackOption.ts";
import { requestedKeys } from "./telegramKeys.ts";

const preferenceKey = "telegram.language_pack_id";
/**
 * Holds for each request by itself, not for a whole load.
 */
const requestLimitMs = 20_000;
/**
 * With the pause below, 40 checks wait about 10 seconds for a client.
 */
const clientChecks = 40;
const clientCheckPauseMs = 250;
/**
 * Picked by the number of timeouts since the last success; the last delay serves all further ones.
 */
const retryDelaysMs = [15_000, 45_000, 120_000] as const;

/**
 * Takes the wording of some texts from Telegram's own language packs, the pack that the user chose
 * or the one that fits the program's language.
 */
export class TelegramLanguageController extends ChangeNotifier {
  /**
   * Already reduced to a language that the program has; null means the device's language.
   */
  private appLocale: Locale | null = null;
  private offered: readonly TelegramLanguagePackOption[] = [];
  private selected: string | null;
  private loading = false;
  private error: string | null = null;
  private isRefreshing = false;
  /**
   * Set by each call of `refresh` and cleared when a load begins, so a call during a load is not
   * lost.
   */
  private isReloadPending = false;
  private retries = 0;
  private retryTimer: ReturnType<typeof setTimeout> | null = null;
  private subscription: Disposable | null = null;

  constructor(
    private readonly client: TdClient,
    private readonly preferences: Preferences,
  ) {
    super();
    // Blank text counts as no choice, here and in `setSelectedPack`.
    this.selected = preferences.getString(preferenceKey)?.trim() || null;
  }

  get packs(): readonly TelegramLanguagePackOption[] {
    return this.offered;
  }

  /** The user's choice; null follows the program's language. */
  get selectedPackId(): string | null {
    return this.selected;
  }

  /** The pack whose texts are shown; null until one was loaded. */
  get activePackId(): string | null {
    return packTexts.value.packId;
  }

  get isLoading(): boolean {
    return this.loading;
  }

  /**
   * Stays null after a timeout, which leads to a retry instead.
   */
  get lastError(): string | null {
    return this.error;
  }

  async start(): Promise<void> {
    if (this.subscription) return;
    // Has to come before `refresh`, which returns at once without a subscription.
    this.subscription = this.client.subscribe().listen((update) => this.handleUpdate(update));
    await this.refresh();
  }

  /** Tells the language that the user picked for the program; null follows the device. */
  async syncAppLocale(locale: Locale | null): Promise<void> {
    // Compared after the reduction: Chinese with the country TW and Chinese in the script Hant
    // both become the latter, so going from one to the other loads nothing.
    const resolved = locale && optionFor(locale).locale;
    if (isSameLocale(resolved, this.appLocale)) return;
    this.appLocale = resolved;
    // A chosen pack doesn't depend on the language, which is kept for the time when the choice is
    // dropped.
    if (this.selected === null) await this.refresh();
  }

  async setSelectedPack(packId: string | null): Promise<void> {
    const next = packId?.trim() || null;
    if (next === this.selected) return;
    this.selected = next;
    if (next === null) await this.preferences.remove(preferenceKey);
    else await this.preferences.set(preferenceKey, next);
    await this.refresh();
  }

  /** Loads the offered packs and the texts anew; a call meanwhile adds one further run. */
  async refresh(): Promise<void> {
    if (!this.subscription) return;
    // Set before the check below, so that a running loop sees it. Three calls during one load
    // cause one further load, and they return without waiting for it.
    this.isReloadPending = true;
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    try {
      while (this.isReloadPending && !this.isDisposed) {
        this.isReloadPending = false;
        await this.load();
      }
    } finally {
      this.isRefreshing = false;
    }
  }

  private async load(): Promise<void> {
    this.loading = true;
    this.error = null;
    this.notifyListeners();
    try {
      await this.setOption("localization_target", "android");
      await this.loadOfferedPacks();
      // Needs the offered packs, so it can't come before they are loaded.
      const packId =
        this.selected ?? packForLocale(this.offered, this.appLocale ?? optionFor(deviceLocale()).locale);
      // Glossary ids are the program's own, so TDLib isn't given them.
      if (!glossaries.has(packId)) await this.setOption("language_pack_id", packId);
      // Assigned only when the strings are there: after a failure the former pack stays active,
      // and the id always belongs to the texts beside it.
      packTexts.value = { packId, strings: await this.loadStrings(packId) };
      this.retries = 0;
      // A refresh by other means may succeed while a retry is still waiting.
      this.cancelRetry();
    } catch (error) {
      if (error instanceof TimeoutError) this.scheduleRetry();
      else this.error = refusalText(error);
    }
    this.loading = false;
    this.notifyListeners();
  }

  private async loadOfferedPacks(): Promise<void> {
    // Offers the glossaries even when the request below fails.
    this.offered = glossaryPacks;
    const info = await this.query({ "@type": "getLocalizationTargetInfo", only_local: false });
    const packs = info.language_packs
      .map(TelegramLanguagePackOption.fromTd)
      .filter((pack) => pack.id !== "" && !pack.isBeta)
      .sort(officialFirst);
    this.offered = [...glossaryPacks, ...packs];
  }

  private async loadStrings(packId: string): Promise<Map<string, string>> {
    const base = this.offered.find((pack) => pack.id === packId)?.baseLanguagePackId.trim();
    // A glossary's own terms are not part of this map, only its base pack's strings. If these
    // can't be had, a timeout included, the map is empty and the load still succeeds.
    if (glossaries.has(packId)) {
      return base ? this.queryStrings(base).catch(() => new Map()) : new Map();
    }
    const baseStrings = base ? await this.queryStrings(base) : [];
    // Later entries replace earlier ones with the same key, so the pack's own strings win over
    // those of its base.
    return new Map([...baseStrings, ...(await this.queryStrings(packId))]);
  }

  private async queryStrings(packId: string): Promise<Map<string, string>> {
    const reply = await this.query({
      "@type": "getLanguagePackStrings",
      language_pack_id: packId,
      keys: requestedKeys,
    });
    // A null text marks a deleted string; leaving it out lets another text take its place.
    return new Map(
      readPackStrings(reply.strings).filter((entry): entry is [string, string] => entry[1] !== null),
    );
  }

  /** A slow answer doesn't matter: the option takes effect all the same. */
  private async setOption(name: string, value: string): Promise<void> {
    try {
      await this.query({ "@type": "setOption", name, value: { "@type": "optionValueString", value } });
    } catch (error) {
      // Other errors go on to `load` and end it.
      if (!(error instanceof TimeoutError)) throw error;
    }
  }

  private async query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K>> {
    // Comes before the time limit starts, so waiting for a client doesn't use up the request's 20
    // seconds.
    await this.waitForClient();
    return withTimeout(this.client.query(request), requestLimitMs);
  }

  private async waitForClient(): Promise<void> {
    for (let check = 0; check < clientChecks; check += 1) {
      if (this.client.activeClientId !== 0) return;
      await delay(clientCheckPauseMs);
    }
    // Not a `TimeoutError`, so `load` reports it and plans no retry.
    throw new Error("TDLib client is not active yet");
  }

  private scheduleRetry(): void {
    // One timer at most; after `dispose` none is started.
    if (this.retryTimer !== null || this.isDisposed) return;
    const delayMs = retryDelaysMs[this.retries] ?? retryDelaysMs[2];
    this.retries += 1;
    this.retryTimer = setTimeout(() => {
      // Cleared first, otherwise a timeout in this refresh couldn't plan the next retry.
      this.retryTimer = null;
      void this.refresh();
    }, delayMs);
  }

  private cancelRetry(): void {
    if (this.retryTimer !== null) clearTimeout(this.retryTimer);
    this.retryTimer = null;
  }

  private handleUpdate(update: TdUpdate): void {
    const { packId } = packTexts.value;
    if (update["@type"] !== "updateLanguagePackStrings" || packId === null) return;
    const { language_pack_id: changedId } = update;
    const base = this.offered.find((pack) => pack.id === packId)?.baseLanguagePackId;
    // Strings of the base pack matter too, since they are part of the loaded texts.
    if (changedId !== packId && (!base || changedId !== base)) return;
    // Without a list of changes there is nothing to apply one by one, so everything is loaded
    // again.
    if (update.strings.length === 0) {
      void this.refresh();
      return;
    }
    const changes = readPackStrings(update.strings).filter(([key]) => requestedKeys.includes(key));
    if (changes.length === 0) return;
    // Works on a copy and assigns a new value, so the map in use is never seen half changed.
    const strings = new Map(packTexts.value.strings);
    for (const [key, text] of changes) {
      if (text === null) strings.delete(key);
      else strings.set(key, text);
    }
    packTexts.value = { packId, strings };
  }

  override dispose(): void {
    this.cancelRetry();
    this.subscription?.dispose();
    super.dispose();
  }
}

/**
 * Compares lower-cased names by their code units, so the order doesn't depend on the device's
 * language.
 */
function officialFirst(a: TelegramLanguagePackOption, b: TelegramLanguagePackOption): number {
  if (a.isOfficial !== b.isOfficial) return a.isOfficial ? -1 : 1;
  const [first, second] = [a.displayName.toLowerCase(), b.displayName.toLowerCase()];
  return first < second ? -1 : first > second ? 1 : 0;
}
