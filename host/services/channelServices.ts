import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { HostServices } from "../../protocol/HostServices.ts";
import type { NativeChannels } from "../../protocol/NativeChannels.ts";
import type { DataDirectory } from "../DataDirectory.ts";
import { leavesDialog } from "../window/leavesDialog.ts";
import { AvatarConverter } from "./AvatarConverter.ts";
import { Clipboard } from "./Clipboard.ts";
import { checkFrame } from "./checkFrame.ts";
import { filmPicture } from "./filmPicture.ts";
import { GalleryFolder } from "./GalleryFolder.ts";
import { isOnMobileData } from "./isOnMobileData.ts";
import { openDocument } from "./openDocument.ts";
import { SoundConverter } from "./SoundConverter.ts";

/** The window sets its icon and badge by itself, and no translator runs on this machine. */
type HostChannels = Omit<NativeChannels, "zelk/app_badge" | "zelk/app_icon" | "zelk/native_translation">;
/** As the page asks for them, by name. */
type NamedMethods = Readonly<Record<string, Readonly<Record<string, (args: unknown) => Promise<unknown>>>>>;

const run = promisify(execFile);

function channelsOf(data: DataDirectory, frameSource: string): HostChannels {
  const sounds = new SoundConverter(data);
  return {
    // The browser plays transparent video as dependably as that level of the platform does.
    "zelk/app_info": { info: async () => ({ sdkInt: 33 }) },
    "zelk/clipboard": { read: () => new Clipboard(data).read() },
    "zelk/fonts": { listFonts },
    "zelk/sounds": { convert: (path) => sounds.convert(path) },
    "zelk/avatars": { convert: (path) => new AvatarConverter(data).convert(path) },
    "zelk/films": { picture: (path) => filmPicture(data, path) },
    "zelk/documents": { open: (file) => openDocument(data, file) },
    "zelk/network": { isMobile: () => isOnMobileData() },
    "zelk/mini_apps": { check: (address) => checkFrame(address, frameSource) },
    "zelk/window": { leavesDialog },
    "zelk/gallery": { add: (path) => new GalleryFolder(data).add(path) },
  };
}

/** `frameSource` is where mini apps may come from: a scheme or an origin. */
export function channelServices(
  data: DataDirectory,
  frameSource = "https:",
): Pick<HostServices, "channels.invoke"> {
  const channels = channelsOf(data, frameSource) as unknown as NamedMethods;
  return {
    "channels.invoke": async (channel, method, args) => {
      const methods = Object.hasOwn(channels, channel) ? channels[channel] : undefined;
      const call = methods && Object.hasOwn(methods, method) ? methods[method] : undefined;
      if (!call) throw new Error(`This machine has no "${method}" on "${channel}"`);
      return call(args);
    },
  };
}

/** The font families that are installed. */
async function listFonts(): Promise<string[]> {
  const { stdout } = await run("fc-list", [":", "family"], { maxBuffer: 16 * 1024 * 1024 });
  // One font can have several names, separated by commas.
  const families = stdout.split("\n").flatMap((line) => line.split(",")[0]?.trim() || []);
  return [...new Set(families)].sort((a, b) => a.localeCompare(b));
}
