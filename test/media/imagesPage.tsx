import { useRef } from "react";
import { createRoot } from "react-dom/client";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { ChangeNotifier } from "../../src/base/ChangeNotifier.ts";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { showImages } from "../../src/media/images/showImages.tsx";
import type { Account } from "../../src/models/Account.ts";
import type { AppModels } from "../../src/models/AppModels.ts";
import { AccountContext } from "../../src/models/useAccount.ts";
import { ModelsContext } from "../../src/models/useModels.ts";
import { backDispatcher } from "../../src/navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../src/navigation/connectBackRoads.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";

// Photos, larger than the window, in a strip: seven, or `?count=50&width=4000`; with `?frugal` large ones don't come by themselves. Each has a bright point at a quarter
// of its width and height.

const query = new URLSearchParams(location.search);
const width = Number(query.get("width")) || 1500;
const size = { width, height: (width * 3) / 4 };
const count = Number(query.get("count")) || 7;
const lost = new Set<number>();
const asked = new Set<number>();
const addresses = new Map<number, string>();

async function photo(color: string): Promise<Blob> {
  const canvas = new OffscreenCanvas(size.width, size.height);
  const context = canvas.getContext("2d")!;
  context.fillStyle = color;
  context.fillRect(0, 0, size.width, size.height);
  context.fillStyle = "#fff";
  context.fillRect(size.width / 4 - 20, size.height / 4 - 20, 40, 40);
  return canvas.convertToBlob({ type: "image/jpeg" });
}

const files: PictureFiles = {
  cachedAddress: (fileId) => addresses.get(fileId),
  progress: () => new Broadcast(),
  async address(fileId) {
    asked.add(fileId);
    if (lost.has(fileId)) return undefined;
    const address = addresses.get(fileId) ?? URL.createObjectURL(await photo(`hsl(${fileId * 50} 60% 40%)`));
    addresses.set(fileId, address);
    return address;
  },
};

let answer = "saved";
const platform = createTestPlatform({ invoke: () => answer });
installPlatform(platform);
connectBackRoads(backDispatcher);
if (query.has("count")) {
  // The browser takes each address for a picture of its own.
  const one = await photo("#357");
  for (let id = 1; id <= count; id++) addresses.set(id, URL.createObjectURL(one));
} else for (const id of [1, 2, 3]) await files.address(id);

const handles = {
  /** Which files were asked for. */
  asked: () => [...asked],
  /** Downloads of this file fail from now on, or no longer. */
  lose: (fileId: number, isLost: boolean) => void (isLost ? lost.add(fileId) : lost.delete(fileId)),
  answerSaving: (next: string) => {
    answer = next;
  },
};
export type Handles = typeof handles;
Object.assign(window, { handles });

const images = Array.from({ length: count }, (_, index) => ({ id: index + 1 }));

function Strip() {
  const strip = useRef<HTMLDivElement>(null);
  return (
    <div ref={strip} style={{ display: "flex", paddingTop: 300 }}>
      {[0, 1, 2].map((index) => (
        <button
          key={index}
          type="button"
          style={{ width: 100, height: 100, padding: 0 }}
          onClick={(event) => void showImages(images, index, event.currentTarget)}
        >
          <img
            src={files.cachedAddress(index + 1)}
            alt={`Sample ${index + 1}`}
            style={{ width: "100%", height: "100%", objectFit: "cover" }}
          />
        </button>
      ))}
      <button type="button" onClick={() => void showImages([{ id: 1 }], 9)}>
        Only one
      </button>
    </div>
  );
}

const account = { files: { path: async () => "/picture.jpg" } } as unknown as Account;
const autoDownload = Object.assign(new ChangeNotifier(), { loadsLargePhotos: !query.has("frugal") });
const models = { autoDownload } as unknown as AppModels;
createRoot(document.getElementById("root")!).render(
  <ModelsContext value={models}>
    <AccountContext value={account}>
      <PictureFilesContext value={files}>
        <ScaledRoot theme={new ThemeController(platform.preferences)}>
          <OverlayHost>
            <Strip />
          </OverlayHost>
        </ScaledRoot>
      </PictureFilesContext>
    </AccountContext>
  </ModelsContext>,
);
