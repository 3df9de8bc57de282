/*
 * Draws a card of tiles that lead to what a group or channel holds: files, album, videos, pinned
 * messages and a summary. `useChatPages` supplies the functions that open these pages for the
 * model's chat, and `tile` ties each of them to a label and an icon. Whether the chat is a channel
 * decides the wording through `groupText`, not which tiles there are.
 */
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import type { AppIconName } from "../components/icons/AppIcon.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { groupText } from "../l10n/groupText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useTelegramText } from "../l10n/useTelegramText.ts";
import text from "../theme/text.module.css";
import { GridTile, TileIcon } from "./GridTile.tsx";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";
import styles from "./TileCard.module.css";
import { TileCard } from "./TileCard.tsx";
import { useChatPages } from "./useChatPages.tsx";

/** What a group or channel has gathered. */
export function GroupAppsCard({ model }: { model: ChatInfoViewModel }) {
  const { l10n } = useL10n();
  const telegramText = useTelegramText();
  const pages = useChatPages(model);
  const isChannel = useSelector(model, (chat) => chat.isChannel);
  // These labels are the program's own words, so `isWordy` lets them take two lines, unlike the
  // names of members.
  const tile = (label: AnyKey, icon: AppIconName, open: () => void) => (
    <GridTile label={telegramText(label)} onTap={open} isWordy>
      <TileIcon icon={icon} />
    </GridTile>
  );
  // `TileCard` takes its tiles from a function. `MemberCard` uses the column count passed to it,
  // but this one ignores it, as the number of tiles is fixed.
  return (
    <TileCard
      header={
        <h2 className={classNames(styles.title, text.body)}>
          {l10n(groupText("chatInfoGroupApps", isChannel))}
        </h2>
      }
    >
      {() => (
        <>
          {tile("topicPostContentFile", "file", () =>
            pages.openFiles(groupText("chatInfoGroupFiles", isChannel)),
          )}
          {tile("chatInfoAlbum", "photos", () => pages.openAlbum(groupText("chatInfoGroupAlbum", isChannel)))}
          {tile(groupText("chatInfoGroupVideos", isChannel), "video", () =>
            pages.openVideos(groupText("chatInfoGroupVideos", isChannel)),
          )}
          {tile("chatInfoPinnedHighlights", "pin", pages.openPinned)}
          {tile("summarySheetTitle", "sparkle", pages.openSummary)}
        </>
      )}
    </TileCard>
  );
}
