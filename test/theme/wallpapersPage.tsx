import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import bubble from "../../src/chat/bubbles/frame/bubble.module.css";
import { FrostedBar } from "../../src/components/frosted/FrostedBar.tsx";
import { FrostedSurface } from "../../src/components/frosted/FrostedSurface.tsx";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import type { Brightness } from "../../src/theme/colors/AppColors.ts";
import { type Argb, fromChannels } from "../../src/theme/colors/argb.ts";
import { contrast } from "../../src/theme/colors/contrast.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";
import { ChatWallpaperLayer } from "../../src/theme/wallpaper/ChatWallpaperLayer.tsx";
import { ChatWallpapers } from "../../src/theme/wallpaper/ChatWallpapers.ts";

const theme = new ThemeController(new SnapshotPreferences());
const root = createRoot(document.getElementById("root")!);
const fill = { width: "100%", height: "100%" };

const glass = [
  "--color-label",
  "--color-secondary-label",
  "--color-tertiary-label",
  "--color-link",
  "--tag-red",
  "--brand",
  ...Array.from({ length: 7 }, (_, id) => `--name-${id}`),
];
const message = ["--text-color", "--text-link", "--text-accent", "--text-secondary", "--text-muted"];

/** Each over the whole wallpaper, with the colours of the texts that stand on it. */
const surfaces = {
  "no glass": [["--color-label", "--color-secondary-label", "--color-tertiary-label"], null],
  "thin glass": [glass, <FrostedSurface key="" blur="thin" {...fill} />],
  "thick glass": [glass, <FrostedSurface key="" blur="thick" {...fill} />],
  bar: [glass, <FrostedBar key="" style={fill} />],
  "their message": [message, <Message key="" side={bubble.incoming!} />],
  "own message": [message, <Message key="" side={bubble.outgoing!} />],
} as const;

function Message({ side }: { side: string }) {
  return (
    <div className={side} style={fill}>
      <div className={bubble.bubble} style={fill} />
    </div>
  );
}

/** The sheen along the edges of glass, which no text reaches. */
const edge = 12;

const handles = {
  wallpapers: ChatWallpapers.all.map(({ id }) => id),
  surfaces: Object.keys(surfaces) as (keyof typeof surfaces)[],

  async show(wallpaperId: string, mode: Brightness, surface: keyof typeof surfaces): Promise<void> {
    theme.mode = mode;
    flushSync(() =>
      root.render(
        <ScaledRoot theme={theme}>
          <ChatWallpaperLayer key={`${wallpaperId} ${mode}`} wallpaperId={wallpaperId}>
            {surfaces[surface][1]}
          </ChatWallpaperLayer>
        </ScaledRoot>,
      ),
    );
    // The wallpaper is painted anew once it hears of another brightness.
    await new Promise((resolve) => setTimeout(() => requestAnimationFrame(resolve)));
  },

  /** How well each text can be read where the picture of the page makes it hardest. */
  async measure(picture: string, surface: keyof typeof surfaces): Promise<Record<string, number>> {
    const image = await createImageBitmap(await (await fetch(picture)).blob());
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext("2d")!;
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(edge, edge, width - 2 * edge, height - 2 * edge);
    const grounds = new Set<Argb>();
    for (let at = 0; at < data.length; at += 4 * 7)
      grounds.add(fromChannels([255, ...data.slice(at, at + 3)]));
    const element =
      document.querySelector(`.${bubble.bubble}`) ?? [...document.querySelectorAll("[data-ground]")].at(-1)!;
    const worst = surfaces[surface][0].map((name) => {
      const color = colorOf(getComputedStyle(element).getPropertyValue(name));
      return [name, Math.min(...[...grounds].map((ground) => contrast(color, ground)))];
    });
    return Object.fromEntries(worst);
  },
};

function colorOf(css: string): Argb {
  const context = new OffscreenCanvas(1, 1).getContext("2d")!;
  context.fillStyle = css;
  context.fillRect(0, 0, 1, 1);
  return fromChannels([255, ...context.getImageData(0, 0, 1, 1).data.slice(0, 3)]);
}

export type Handles = typeof handles;
Object.assign(window, { handles });
