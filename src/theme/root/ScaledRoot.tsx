import { type CSSProperties, type ReactNode, useLayoutEffect, useMemo, useRef, useState } from "react";
import { DisposableStore } from "../../base/Disposable.ts";
import { watchSize } from "../../base/watchSize.ts";
import { listenToSystemBrightness } from "../colors/brightness.ts";
import { installColorStyleSheet } from "../colors/colorStyleSheet.ts";
import "../fonts/bundledFonts.ts";
import type { ThemeController } from "../ThemeController.ts";
import { LogicalScreen, LogicalScreenContext } from "./LogicalScreen.ts";
import { LookOfRoot } from "./LookOfRoot.ts";
import { type RootStyle, rootStyleOf } from "./rootStyle.ts";
import styles from "./ScaledRoot.module.css";
import "../theme.css";
import { ThemeControllerContext } from "../useTheme.ts";

/**
 * Everything that the program shows stands inside this. It scales the program as a whole and carries the look,
 * which changes on this one element without drawing any view again.
 */
export function ScaledRoot({ theme, children }: { theme: ThemeController; children: ReactNode }) {
  const rootRef = useRef<HTMLDivElement>(null);
  // Right from the first frame; later changes go past React.
  const [first] = useState(() => {
    installColorStyleSheet();
    return rootStyleOf(theme);
  });
  const screen = useMemo(
    () =>
      new LogicalScreen({
        width: window.innerWidth / theme.interfaceScale,
        height: window.innerHeight / theme.interfaceScale,
      }),
    [theme],
  );

  useLayoutEffect(() => {
    const root = rootRef.current!;
    const connections = new DisposableStore();
    const look = new LookOfRoot(root, theme);
    connections.add(look);
    connections.add(theme.addListener(() => look.update()));
    connections.add(listenToSystemBrightness(() => look.update()));
    connections.add(
      watchSize(root, () => {
        screen.size = { width: root.clientWidth, height: root.clientHeight };
      }),
    );
    return () => connections.dispose();
  }, [theme, screen]);

  return (
    <ThemeControllerContext value={theme}>
      <LogicalScreenContext value={screen}>
        <div
          ref={rootRef}
          className={styles.root}
          style={first.properties as CSSProperties}
          {...definedOnly(first.attributes)}
        >
          {children}
        </div>
      </LogicalScreenContext>
    </ThemeControllerContext>
  );
}

function definedOnly(attributes: RootStyle["attributes"]): Record<string, string> {
  return Object.fromEntries(
    Object.entries(attributes).filter((entry): entry is [string, string] => entry[1] !== null),
  );
}
