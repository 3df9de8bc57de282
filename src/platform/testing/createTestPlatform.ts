import { buildSettings } from "../../../protocol/BuildSettings.ts";
import { Broadcast } from "../../base/Broadcast.ts";
import { callChannels } from "../callChannels.ts";
import type {
  BuildSettings,
  DeviceInfo,
  HttpOptions,
  HttpRequest,
  HttpResponse,
  Platform,
} from "../Platform.ts";
import { type PreferenceValue, SnapshotPreferences } from "../Preferences.ts";
import { WebServices } from "../WebServices.ts";
import { MemoryFiles } from "./MemoryFiles.ts";

export interface TestPlatform extends Platform {
  readonly files: MemoryFiles;
  readonly networkChanges: Broadcast<void>;
}

export interface TestPlatformOptions {
  readonly preferences?: Readonly<Record<string, PreferenceValue>>;
  readonly files?: Readonly<Record<string, string | Uint8Array>>;
  readonly device?: Partial<DeviceInfo>;
  readonly settings?: Partial<BuildSettings>;
  /** Without it every request fails, as on a machine without a network. */
  readonly http?: (request: HttpRequest, options?: HttpOptions) => HttpResponse | Promise<HttpResponse>;
  /** Without it every call fails, as for a channel that the host doesn't have. */
  readonly invoke?: (channel: string, method: string, args: unknown) => unknown;
}

/** A platform in memory. Hand it to a constructor, or to `installPlatform` for code that asks `platform()`. */
export function createTestPlatform(options: TestPlatformOptions = {}): TestPlatform {
  return {
    preferences: new SnapshotPreferences(options.preferences),
    files: new MemoryFiles(options.files),
    streams: {
      // No host serves it: a player finds nothing there.
      open: () => ({ address: "/no-stream", dispose() {} }),
      convert: async () => "noConverter",
    },
    http: new WebServices(
      async (request, following) => {
        if (!options.http) throw new Error(`No network in this test: ${request.url}`);
        return options.http(request, following);
      },
      () => options.http !== undefined,
    ),
    device: { localeName: "en_US", systemVersion: "Test 1.0", ...options.device },
    settings: { ...buildSettings, apiId: 12345, apiHash: "build-hash", ...options.settings },
    networkChanges: new Broadcast(),
    channels: callChannels(async (channel, method, args) => {
      if (!options.invoke) throw new Error(`No channel in this test: ${channel}.${method}`);
      return options.invoke(channel, method, args);
    }),
    openExternal: async () => {},
  };
}
