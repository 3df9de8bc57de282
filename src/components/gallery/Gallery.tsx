import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { ScaledRoot } from "../../theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../theme/ThemeController.ts";
import text from "../../theme/text.module.css";
import { Button } from "../controls/Button.tsx";
import { FrostedBar } from "../frosted/FrostedBar.tsx";
import { OverlayHost } from "../overlay/OverlayHost.tsx";
import { PictureFilesContext } from "../pictures/PictureFiles.ts";
import { ControlSamples } from "./ControlSamples.tsx";
import styles from "./Gallery.module.css";
import { IconSamples } from "./IconSamples.tsx";
import { LabelSamples } from "./LabelSamples.tsx";
import { OverlaySamples } from "./OverlaySamples.tsx";
import { PictureSamples } from "./PictureSamples.tsx";
import { SurfaceSamples } from "./SurfaceSamples.tsx";
import { samplePictures } from "./samplePictures.ts";

/** Every view of the kit in its states, light and dark side by side. */
export function Gallery() {
  const [theme] = useState(themeOfAddress);
  return (
    <PictureFilesContext value={samplePictures}>
      <ScaledRoot theme={theme}>
        <OverlayHost>
          <div className={styles.column}>
            <LookBar theme={theme} />
            <main className={styles.panes}>
              {(["light", "dark"] as const).map((brightness) => (
                <div key={brightness} className={styles.pane} data-theme={brightness}>
                  <SurfaceSamples />
                  <ControlSamples />
                  <PictureSamples />
                  <LabelSamples />
                  <OverlaySamples />
                  <IconSamples />
                </div>
              ))}
            </main>
          </div>
        </OverlayHost>
      </ScaledRoot>
    </PictureFilesContext>
  );
}

/** A look of its own, which the address can set: `gallery.html?scale=1.25&theme=dark`. */
function themeOfAddress(): ThemeController {
  const query = new URLSearchParams(location.search);
  const theme = new ThemeController(new SnapshotPreferences());
  theme.interfaceScale = Number(query.get("scale")) || 1;
  theme.fontScale = Number(query.get("text")) || 1;
  theme.mode = query.get("theme") === "dark" ? "dark" : "light";
  theme.reduceTransparency = query.has("opaque");
  return theme;
}

function LookBar({ theme }: { theme: ThemeController }) {
  const look = useSelector(
    theme,
    ({ interfaceScale, fontScale, mode, reduceTransparency }) => ({
      interfaceScale,
      fontScale,
      mode,
      glass: reduceTransparency ? "opaque" : "clear",
    }),
    shallowEqual,
  );
  return (
    <FrostedBar className={styles.bar}>
      <h1 className={text.title}>The view kit</h1>
      <Choice
        name="Scale"
        options={[0.66, 1, 1.25, 1.5]}
        value={look.interfaceScale}
        onChange={(value) => {
          theme.interfaceScale = value;
        }}
      />
      <Choice
        name="Text"
        options={[0.8, 1, 1.4]}
        value={look.fontScale}
        onChange={(value) => {
          theme.fontScale = value;
        }}
      />
      <Choice
        name="Overlays"
        options={["light", "dark"]}
        value={look.mode}
        onChange={(value) => {
          theme.mode = value as "light" | "dark";
        }}
      />
      <Choice
        name="Glass"
        options={["clear", "opaque"]}
        value={look.glass}
        onChange={(value) => {
          theme.reduceTransparency = value === "opaque";
        }}
      />
    </FrostedBar>
  );
}

interface ChoiceProps<T> {
  name: string;
  options: readonly T[];
  value: T;
  onChange: (value: T) => void;
}

function Choice<T extends string | number>({ name, options, value, onChange }: ChoiceProps<T>) {
  return (
    <div className={classNames(styles.choice, text.footnote)}>
      {name}
      {options.map((option) => (
        <Button
          key={option}
          kind={option === value ? "primary" : "plain"}
          aria-pressed={option === value}
          onTap={() => onChange(option)}
        >
          {option}
        </Button>
      ))}
    </div>
  );
}
