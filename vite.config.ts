import { execSync } from "node:child_process";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { inlineIcons } from "./scripts/inlineIcons.ts";
import { licenseTexts } from "./scripts/licenseTexts.ts";

/** The page. The host has a configuration of its own. */
export default defineConfig({
  // The host serves the page below a path that it makes up at each start.
  base: "./",
  plugins: [inlineIcons(), licenseTexts(), react()],
  define: { "import.meta.env.COMMIT": JSON.stringify(commit()) },
  // Workers load some of their parts only when they need them.
  worker: { format: "es" },
  build: {
    target: "chrome120",
    assetsInlineLimit: 0,
    reportCompressedSize: false,
    // Nothing of it crosses a network.
    chunkSizeWarningLimit: 5000,
    rolldownOptions: {
      input: ["index.html", "gallery.html"],
      output: {
        // Else the first chat waits for some seventy small files.
        codeSplitting: { groups: [{ name: "shared", minShareCount: 3 }] },
        // The browser compiles the functions beside the page while the file arrives, not each at its first call.
        postBanner: "//# allFunctionsCalledOnLoad",
      },
    },
  },
});

/** Empty outside of a repository. */
function commit(): string {
  try {
    const command = "git rev-parse --short HEAD";
    return execSync(command, { cwd: import.meta.dirname, encoding: "utf8", stdio: "pipe" }).trim();
  } catch {
    return "";
  }
}
