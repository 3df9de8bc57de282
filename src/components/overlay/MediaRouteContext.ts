import { createContext } from "react";

/** Closes the full-screen route around the view; null outside of one. */
export const MediaRouteContext = createContext<(() => void) | null>(null);
