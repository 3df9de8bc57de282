import type { Platform } from "../../platform/Platform.ts";
import { ApiCredentialsConfig } from "../connection/ApiCredentialsConfig.ts";
import type { TdRequest } from "../TdObject.ts";
import type { TdRequests } from "../TdRequests.ts";
import type { SlotDirectories } from "./SlotDirectories.ts";

/** What Telegram shows of this device among those that are logged in. */
export const deviceModel = "Android";

/** Gives each client its TDLib parameters, once; again only when TDLib refused them. */
export class ClientParameters {
  private readonly sent = new Map<number, Promise<void>>();
  private readonly errors = new Map<number, Error>();

  constructor(
    private readonly platform: Platform,
    private readonly requests: TdRequests,
    private readonly directories: SlotDirectories,
    private readonly onErrorChange: () => void,
  ) {}

  errorOf(clientId: number): Error | null {
    return this.errors.get(clientId) ?? null;
  }

  /** Fails when TDLib can't open the account, for example because its directory is locked. */
  send(clientId: number, slot: number): Promise<void> {
    const known = this.sent.get(clientId);
    if (known) return known;
    this.requests.send(this.languages, clientId);
    const sending = this.requests.query(this.build(slot), clientId).then(
      () => {
        if (this.errors.delete(clientId)) this.onErrorChange();
      },
      (error: Error) => {
        // A slot that was closed meanwhile has nothing left to tell.
        if (!this.sent.delete(clientId)) return;
        this.errors.set(clientId, error);
        this.onErrorChange();
        throw error;
      },
    );
    this.sent.set(clientId, sending);
    return sending;
  }

  forget(clientId: number): void {
    this.sent.delete(clientId);
    this.errors.delete(clientId);
  }

  /** Before the parameters. Else TDLib has Telegram's texts only in memory, and each start of each account loads them anew. */
  private get languages(): TdRequest<"setOption"> {
    const value = `${this.directories.database(0)}/languages.sqlite`;
    return {
      "@type": "setOption",
      name: "language_pack_database_path",
      value: { "@type": "optionValueString", value },
    };
  }

  private build(slot: number): TdRequest<"setTdlibParameters"> {
    const { preferences, settings, device } = this.platform;
    const own = ApiCredentialsConfig.fromPrefs(preferences);
    return {
      "@type": "setTdlibParameters",
      use_test_dc: false,
      database_directory: this.directories.database(slot),
      files_directory: this.directories.files(slot),
      use_file_database: true,
      use_chat_info_database: true,
      use_message_database: true,
      use_secret_chats: true,
      api_id: own.isUsable ? own.apiId : settings.apiId,
      api_hash: own.isUsable ? own.apiHash.trim() : settings.apiHash,
      system_language_code: device.localeName.split("_", 1)[0]?.trim() || "en",
      device_model: deviceModel,
      system_version: device.systemVersion.trim() || "android",
      application_version: "1.0",
    };
  }
}
