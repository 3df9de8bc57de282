import { EmptyState } from "../components/labels/EmptyState.tsx";
import { NavHeader } from "../components/NavHeader.tsx";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";
import type { PageName, PageRef } from "./Pages.ts";

/** Of pages whose input doesn't say whom or what they show. */
const titles: Partial<Record<PageName, TextKey>> = {
  forumTopics: "topicChatAllTopics",
};

/** Stands for a page whose feature isn't built yet. */
export function UnbuiltPage({ page }: { page: PageRef }) {
  return <PageToCome title={titleOf(page)} />;
}

/** A title, and the sentence that there is nothing behind it yet. */
export function PageToCome({ title }: { title: string }) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title={title} />
      <EmptyState icon="hourglass" title="pageStillToCome" />
    </ChatWallpaperLayer>
  );
}

function titleOf({ name, input }: PageRef): string {
  if ("title" in input && input.title) return input.title;
  if ("name" in input && input.name) return input.name;
  if ("chat" in input && input.chat) return input.chat.title;
  return titles[name] ?? "";
}
