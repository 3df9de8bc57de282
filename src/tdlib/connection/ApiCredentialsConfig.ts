import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";

const enabledKey = "zelk.api_credentials.enabled";
const idKey = "zelk.api_credentials.api_id";
const hashKey = "zelk.api_credentials.api_hash";

/** The user's own Telegram API id and hash, used in place of the build's when usable. */
export class ApiCredentialsConfig {
  readonly enabled: boolean;
  /** 0 when unset. */
  readonly apiId: number;
  readonly apiHash: string;

  constructor(values: { enabled?: boolean; apiId?: number; apiHash?: string } = {}) {
    this.enabled = values.enabled ?? false;
    this.apiId = values.apiId ?? 0;
    this.apiHash = values.apiHash ?? "";
  }

  static fromPrefs(prefs: Preferences): ApiCredentialsConfig {
    const id = PrefsMigration.getString(prefs, idKey) ?? PrefsMigration.getInt(prefs, idKey) ?? 0;
    return new ApiCredentialsConfig({
      enabled: PrefsMigration.getBool(prefs, enabledKey),
      apiId: typeof id === "number" ? id : parseId(id),
      apiHash: PrefsMigration.getString(prefs, hashKey),
    });
  }

  static async save(config: ApiCredentialsConfig, prefs: Preferences): Promise<void> {
    await prefs.set(enabledKey, config.enabled);
    await prefs.set(idKey, config.apiId < 1 ? "" : String(config.apiId));
    await prefs.set(hashKey, config.apiHash.trim());
  }

  get isUsable(): boolean {
    return this.enabled && this.apiId > 0 && this.apiHash.trim() !== "";
  }
}

function parseId(text: string): number {
  return /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : 0;
}
