import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { EmptyPage } from "./EmptyPage.tsx";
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
  return <EmptyPage title={title} icon="hourglass" note="pageStillToCome" />;
}

function titleOf({ name, input }: PageRef): string {
  if ("title" in input && input.title) return input.title;
  if ("name" in input && input.name) return input.name;
  if ("chat" in input && input.chat) return input.chat.title;
  return titles[name] ?? "";
}
