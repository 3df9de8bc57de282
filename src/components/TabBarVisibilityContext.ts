import { createContext } from "react";
import type { TabBarVisibility } from "./TabBarVisibility.ts";

/** The tab bar that the view stands above, if there is one. */
export const TabBarVisibilityContext = createContext<TabBarVisibility | null>(null);
