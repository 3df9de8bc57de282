import { reportError } from "../../base/reportError.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { platform } from "../../platform/Platform.ts";
import { externalAddress } from "./externalAddress.ts";

/**
 * The one way in which the program follows a link that somebody tapped in its content. The text may come
 * without a scheme. Pages that it opens appear on the given stack.
 */
export async function openLink(_navigator: Navigator, link: string): Promise<void> {
  const address = externalAddress(link);
  if (address === undefined) return;
  try {
    await platform().openExternal(address);
  } catch (error) {
    reportError(error);
  }
}
