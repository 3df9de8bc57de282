import { createContext, useContext } from "react";
import type { AppModels } from "./AppModels.ts";

export const ModelsContext = createContext<AppModels | null>(null);

/** The models themselves; a view reads them with `useSelector`, so that it follows their changes. */
export function useModels(): AppModels {
  const models = useContext(ModelsContext);
  if (!models) throw new Error("There are no models around this view");
  return models;
}
