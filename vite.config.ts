import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { inlineIcons } from "./scripts/inlineIcons.ts";

/** The page. The host has a configuration of its own. */
export default defineConfig({
  // The host serves the page below a path that it makes up at each start.
  base: "./",
  plugins: [inlineIcons(), react()],
  build: {
    target: "chrome120",
    assetsInlineLimit: 0,
    reportCompressedSize: false,
    rolldownOptions: { input: ["index.html", "gallery.html"] },
  },
});
