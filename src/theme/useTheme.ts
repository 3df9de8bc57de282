import { createContext, useContext } from "react";
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import type { ThemeController } from "./ThemeController.ts";

export const ThemeControllerContext = createContext<ThemeController | null>(null);

/** The model itself, to change settings; reading them for a view is `useTheme`. */
export function useThemeController(): ThemeController {
  const theme = useContext(ThemeControllerContext);
  if (!theme) throw new Error("Only views inside the scaled root have a theme");
  return theme;
}

/** Reads appearance settings; the view redraws only when what it selected changes. */
export function useTheme<T>(select: (theme: ThemeController) => T): T {
  return useSelector(useThemeController(), select, shallowEqual);
}
