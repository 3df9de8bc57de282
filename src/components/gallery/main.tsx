/*
 * Starts the gallery: connects the back dispatcher, then renders into "root", which the page must
 * contain.
 */
import { createRoot } from "react-dom/client";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../navigation/connectBackRoads.ts";
import { Gallery } from "./Gallery.tsx";

connectBackRoads(backDispatcher);
createRoot(document.getElementById("root")!).render(<Gallery />);
