import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { type MainTabItem, messagesTab } from "../main/tabs.ts";

/** Where nothing is open yet; a tab without a page has nothing to select either. */
export function EmptyPane({ tab }: { tab: MainTabItem }) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      {(tab.id === messagesTab || tab.Page) && <EmptyState icon={tab.icon} title={tab.emptyKey} />}
    </ChatWallpaperLayer>
  );
}
