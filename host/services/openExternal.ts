import { spawn } from "node:child_process";
import { externalUrl } from "../../protocol/externalUrl.ts";
import type { HostServices } from "../../protocol/HostServices.ts";
import { findProgram } from "../window/openWindow.ts";

/** Hands links to the user's own browser, mail and call programs, which the program's window isn't. */
export function externalServices(hasWindow: boolean): Pick<HostServices, "openExternal"> {
  const opener = hasWindow ? findProgram("xdg-open") : null;
  return {
    openExternal: async (text) => {
      const url = externalUrl(text);
      if (!url) throw new Error("Only web, mail and telephone links can be opened");
      if (!opener) return false;
      return new Promise((resolve) => {
        const child = spawn(opener, [url], { stdio: "ignore", detached: true });
        child.once("error", () => resolve(false));
        child.once("exit", (code) => resolve(code === 0));
        // It may go on for as long as the browser that it started.
        setTimeout(resolve, 2000, true).unref();
        child.unref();
      });
    },
  };
}
