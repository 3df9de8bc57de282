import { externalUrl } from "../../../protocol/externalUrl.ts";
import type { FileService, Platform } from "../Platform.ts";
import { SnapshotPreferences } from "../Preferences.ts";
import type { HostConnection } from "./HostConnection.ts";
import { uploadFile } from "./uploadFile.ts";

/**
 * The platform as the host on this machine offers it. `onSaved` hears after each write of preferences
 * whether they could be stored.
 */
export function createHostPlatform(host: HostConnection, onSaved: (failure: Error | null) => void): Platform {
  const { preferences, settings, device, bearers } = host.welcome;
  return {
    preferences: new SnapshotPreferences(preferences, (changes) => {
      const saved = host.call("preferences.write", changes);
      // Most callers don't wait, so the failure must show by itself.
      saved.then(() => onSaved(null), onSaved);
      return saved;
    }),
    files: hostFiles(host),
    streams: host.streams,
    http: {
      request: (request, options) => host.request(request, options),
      hasBearer: (name) => bearers.includes(name),
    },
    device: { ...device, localeName: navigator.language.replaceAll("-", "_") || device.localeName },
    settings,
    channels: { invoke: (channel, method, args) => host.call("channels.invoke", channel, method, args) },
    openExternal: async (text) => {
      const url = externalUrl(text);
      if (!url) throw new Error("Only web, mail and telephone links can be opened");
      if (!(await host.call("openExternal", url))) window.open(url, "_blank", "noopener,noreferrer");
    },
  };
}

function hostFiles(host: HostConnection): FileService {
  const { support, documents, temporary } = host.welcome.directories;
  return {
    applicationSupportDirectory: support,
    documentsDirectory: documents,
    temporaryDirectory: temporary,
    exists: (path) => host.call("files.exists", path),
    list: (directory) => host.call("files.list", directory),
    readBytes: (path, length) => host.call("files.read", path, length),
    readText: async (path) => new TextDecoder().decode(await host.call("files.read", path)),
    write: (path, content) => host.call("files.write", path, content),
    takeIn: uploadFile,
    rename: (from, to) => host.call("files.rename", from, to),
    makeDirectory: (path) => host.call("files.makeDirectory", path),
    delete: (path) => host.call("files.delete", path),
  };
}
