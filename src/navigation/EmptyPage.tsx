import type { AppIconName } from "../components/icons/AppIcon.tsx";
import { EmptyState } from "../components/labels/EmptyState.tsx";
import { NavHeader } from "../components/NavHeader.tsx";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";

interface EmptyPageProps {
  /** Key or text, as the note is. */
  title: string;
  icon: AppIconName;
  note: string;
}

/** A page with nothing but a title, and the reason. */
export function EmptyPage({ title, icon, note }: EmptyPageProps) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title={title} />
      <EmptyState icon={icon} title={note} />
    </ChatWallpaperLayer>
  );
}
