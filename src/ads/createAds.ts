import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { CleanModeController } from "../settings/protection/CleanModeController.ts";
import { ChannelAds } from "./ChannelAds.tsx";
import { HouseAds } from "./house/HouseAds.ts";

/** Undefined without a provider: then there are no ads anywhere, and nobody is asked about them. */
export function createAds(settings: BuildSettings, cleanMode: CleanModeController): ChannelAds | undefined {
  return settings.houseAds ? new ChannelAds(new HouseAds(), cleanMode) : undefined;
}
