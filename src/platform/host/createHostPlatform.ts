import { externalUrl } from "../../../protocol/externalUrl.ts";
import type { PreferenceChanges } from "../../../protocol/HostServices.ts";
import { Deferred } from "../../base/Deferred.ts";
import { delay } from "../../base/timing.ts";
import { callChannels } from "../callChannels.ts";
import type { FileService, Platform } from "../Platform.ts";
import { type Preferences, SnapshotPreferences } from "../Preferences.ts";
import { pageWork } from "../pageWork.ts";
import { WebServices } from "../WebServices.ts";
import { DirectoryStorage } from "./DirectoryStorage.ts";
import type { HostConnection } from "./HostConnection.ts";
import { UnsavedChanges } from "./UnsavedChanges.ts";
import { uploadFile } from "./uploadFile.ts";

const retryMs = 3000;

/**
 * The platform as the host on this machine offers it. `onSaved` hears when preferences can't be stored, and when they are
 * after all.
 */
export function createHostPlatform(host: HostConnection, onSaved: (failure: Error | null) => void): Platform {
  const { settings, device, bearers } = host.welcome;
  return {
    preferences: hostPreferences(host, onSaved),
    files: hostFiles(host),
    streams: host.streams,
    http: new WebServices(
      (request, options) => host.request(request, options),
      (name) => bearers.includes(name),
    ),
    device: { ...device, localeName: navigator.language.replaceAll("-", "_") || device.localeName },
    settings,
    networkChanges: host.networkChanges,
    channels: callChannels((channel, method, args) => host.call("channels.invoke", channel, method, args)),
    openExternal: async (text) => {
      const url = externalUrl(text);
      if (!url) throw new Error("Only web, mail and telephone links can be opened");
      if (!(await host.call("openExternal", url))) window.open(url, "_blank", "noopener,noreferrer");
    },
  };
}

function hostPreferences(host: HostConnection, onSaved: (failure: Error | null) => void): Preferences {
  const { preferences, sessionId } = host.welcome;
  const changes = new UnsavedChanges(
    sessionId,
    preferences,
    (changed) => host.call("preferences.write", changed),
    DirectoryStorage.lasting,
  );
  const leaving = new Deferred<void>();
  // Before anybody else hears of it and writes something.
  addEventListener("pagehide", () => {
    changes.leave();
    leaving.resolve();
  });
  let isHostThere = true;
  void host.ended.then(() => {
    isHostThere = false;
  });
  let isDiskFull = false;
  const storeAgain = async (): Promise<void> => {
    await delay(retryMs);
    try {
      await changes.write({});
    } catch {
      return storeAgain();
    }
    isDiskFull = false;
    onSaved(null);
  };
  const write = (changed: PreferenceChanges) => {
    const saved = changes.write(changed);
    // Most callers don't wait, so the failure must show by itself.
    saved.catch((error) => {
      if (isDiskFull) return;
      onSaved(error);
      if (!isHostThere) return;
      isDiskFull = true;
      // Only the host's memory has what the user did, and ends with the program. The next page finds it there.
      const left = new Deferred<void>();
      pageWork.add(Promise.race([storeAgain(), left.promise]), () => left.resolve());
    });
    return saved;
  };
  const { recovered } = changes;
  if (Object.keys(recovered).length > 0) void write(recovered);
  return new SnapshotPreferences({ ...preferences, ...recovered }, write, leaving.promise);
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
