import { createRoot } from "react-dom/client";
import { pointInside } from "../../src/base/logicalPixels.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { registerFont } from "../../src/theme/fonts/registerFont.ts";
import { useLogicalSize } from "../../src/theme/root/LogicalScreen.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";
import text from "../../src/theme/text.module.css";

const theme = new ThemeController(new SnapshotPreferences());

/** What the test reaches from outside. */
const handles = { theme, registerFont, draws: 0, tap: { x: 0, y: 0 } };
export type Handles = typeof handles;
Object.assign(window, { handles });

function Page() {
  handles.draws++;
  const isWide = useLogicalSize(({ width }) => width >= 1000);
  return (
    <button
      type="button"
      className={text.body}
      style={{ position: "absolute", left: 100, top: 50, backdropFilter: "var(--glass-regular)" }}
      onPointerDown={(event) => {
        handles.tap = pointInside(event.currentTarget, event.clientX, event.clientY);
      }}
    >
      {isWide ? "wide" : "narrow"}
    </button>
  );
}

createRoot(document.getElementById("root")!).render(
  <ScaledRoot theme={theme}>
    <Page />
  </ScaledRoot>,
);
