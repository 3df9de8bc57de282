import { externalUrl } from "../../protocol/externalUrl.ts";
import type { HostServices } from "../../protocol/HostServices.ts";
import { runOpener } from "./runOpener.ts";

/** Hands links to the user's own browser, mail and call programs, which the program's window isn't. */
export function externalServices(hasWindow: boolean): Pick<HostServices, "openExternal"> {
  return {
    openExternal: async (text) => {
      const url = externalUrl(text);
      if (!url) throw new Error("Only web, mail and telephone links can be opened");
      return hasWindow && runOpener(url);
    },
  };
}
