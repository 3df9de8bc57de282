import { useState } from "react";
import { createRoot } from "react-dom/client";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { backDispatcher } from "../../src/navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../src/navigation/connectBackRoads.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { NavigatorView } from "../../src/navigation/NavigatorView.tsx";
import { registerPages } from "../../src/navigation/pageViews.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";

// The image editor on a stack of its own. Whoever opens it serves the pictures.

registerPages({
  imageEditor: async () => (await import("../../src/imageEditor/ImageEditView.tsx")).ImageEditView,
});

const platform = createTestPlatform();
installPlatform(platform);
const navigator = new Navigator();
connectBackRoads(backDispatcher);
backDispatcher.add(() => navigator.back());
const results: (string | undefined)[] = [];
let drawAnew = () => {};

const handles = {
  open(path: string, isSquareAvatar = false): void {
    void navigator.push("imageEditor", { path, isSquareAvatar }, "dialog").then((path) => results.push(path));
  },
  results,
  /** As when the window goes over to another layout. */
  drawAnew: () => drawAnew(),
  /** The next file can't be written. */
  fillDisk(): void {
    const { files } = platform;
    const { takeIn } = files;
    files.takeIn = async () => {
      files.takeIn = takeIn;
      throw new Error("ENOSPC: no space left on device");
    };
  },
  files: () => platform.files.paths,
  /** The edited copy: its size, its text as far as it has some, and its colours at fractions of its size. */
  async look(path: string, points: Points) {
    const bytes = (await platform.files.readBytes(path)) as Uint8Array<ArrayBuffer>;
    return { ...(await colorsIn(new Blob([bytes]), points)), text: new TextDecoder("latin1").decode(bytes) };
  },
  /** The colours of a picture that is given as base64. */
  async colorsOf(data: string, points: Points) {
    const { colors } = await colorsIn(await (await fetch(`data:image/png;base64,${data}`)).blob(), points);
    return colors;
  },
};
export type Handles = typeof handles;
Object.assign(window, { handles });

type Points = readonly (readonly [number, number])[];

async function colorsIn(file: Blob, points: Points) {
  const picture = await createImageBitmap(file);
  const { width, height } = picture;
  const context = new OffscreenCanvas(width, height).getContext("2d")!;
  context.drawImage(picture, 0, 0);
  const colors = points.map(([x, y]) => {
    const { data } = context.getImageData(Math.floor(x * width), Math.floor(y * height), 1, 1);
    return [...data.subarray(0, 3)].map((part) => Math.round(part / 64)).join("");
  });
  return { size: [width, height], colors };
}

function Program() {
  const [count, setCount] = useState(0);
  drawAnew = () => setCount(count + 1);
  return (
    <NavigatorView key={count} navigator={navigator}>
      <p>Below</p>
    </NavigatorView>
  );
}

createRoot(document.getElementById("root")!).render(
  <ScaledRoot theme={new ThemeController(platform.preferences)}>
    <OverlayHost>
      <Program />
    </OverlayHost>
  </ScaledRoot>,
);
