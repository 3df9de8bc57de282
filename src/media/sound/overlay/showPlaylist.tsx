import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { appNavigator } from "../../../navigation/Navigator.ts";
import type { MusicPlayerController } from "../MusicPlayerController.ts";
import { PlaylistSheet } from "./PlaylistSheet.tsx";

/** Shows what the user collected; finds more music to add to it when they ask for that. */
export async function showPlaylist(music: MusicPlayerController): Promise<void> {
  const wish = await showAdaptiveSheet<"add">(
    (close) => <PlaylistSheet music={music} onClose={() => close()} onAdd={() => close("add")} />,
    { isTall: true, label: AppStrings.t("musicPlayerShowPlaylist") },
  );
  if (wish !== "add") return;
  const found = await appNavigator.push("audioSearch", {});
  if (!found) return;
  const isNew = music.addToPlaylist({ ...found.message, chatId: found.chatId });
  showToast(isNew ? "musicPlayerAddedToPlaylist" : "musicPlayerAlreadyInPlaylist");
}
