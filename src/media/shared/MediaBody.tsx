import { useEffect, useLayoutEffect, useState } from "react";
import { useLength } from "../../base/useLength.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { useAimedAt } from "../../components/pressable/useAimedAt.ts";
import { LazyRows } from "../../components/rows/LazyRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { VoicePlayer } from "../sound/VoicePlayer.ts";
import { MediaGrid } from "./MediaGrid.tsx";
import { DocumentRow } from "./rows/DocumentRow.tsx";
import { LinkRow } from "./rows/LinkRow.tsx";
import { MusicRow } from "./rows/MusicRow.tsx";
import { VideoRow } from "./rows/VideoRow.tsx";
import { VoiceRow } from "./rows/VoiceRow.tsx";
import styles from "./SharedMediaView.module.css";
import { type MediaKind, tabs } from "./tabs.ts";
import { useSharedMedia } from "./useMediaActions.ts";

const rowHeight = 76;
/** A choice that hardly anything fits could otherwise go through years of messages to fill one screen. */
const mostUnasked = 5;

/** What the chosen tab shows. */
export function MediaBody() {
  const media = useSharedMedia();
  const texts = useTelegramText();
  const { l10n } = useL10n();
  const { files } = useAccount();
  const [player] = useState(() => new VoicePlayer(files));
  useEffect(() => () => player.dispose(), [player]);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const [column, setColumn] = useState<HTMLElement | null>(null);
  const width = useLength(column, "clientWidth");
  const { tab, search, fileFilter, state, pageCount, isEmpty, ...present } = useSelector(
    media,
    ({ tab, search, state, pageCount, fileFilter, items, isEmpty }) => ({
      tab,
      fileFilter,
      search,
      state,
      pageCount,
      items,
      isEmpty,
    }),
    shallowEqual,
  );
  const items = useAimedAt(scroller, present.items);
  const { kind, labelKey } = tabs[tab]!;
  // Pages up to this number come by themselves.
  const [limit, setLimit] = useState(mostUnasked);
  const loadOn = () => setLimit(media.pageCount + mostUnasked);
  // Another tab, search or choice begins at its top.
  useLayoutEffect(() => {
    scroller?.scrollTo(0, 0);
    loadOn();
  }, [scroller, search, fileFilter]);
  const isWaiting = state === "idle" && pageCount >= limit;
  // A failed page waits for the user.
  const onNearEnd = () => state === "idle" && !isWaiting && media.retry();
  const list = { label: texts(labelKey), onNearEnd, loaded: `${pageCount} ${items.length} ${limit}` };

  let content = null;
  if (items.length === 0 && state === "complete") {
    const title = isEmpty ? "sharedMediaEmpty" : texts("sharedMediaNoMatches");
    content = <EmptyState icon={isEmpty ? "photos" : "search"} title={title} />;
  } else if (scroller && width > 0) {
    content =
      kind === "photos" ? (
        <MediaGrid scroller={scroller} width={width} items={items} search={search} {...list} />
      ) : (
        <LazyRows
          scroller={scroller}
          count={items.length}
          rowHeight={rowHeight}
          isMeasured
          keyAt={(index) => `${items[index]!.chatId}:${items[index]!.id}`}
          {...list}
        >
          {(index) => <Row message={items[index]!} kind={kind} player={player} />}
        </LazyRows>
      );
  }
  return (
    <div ref={setScroller} className={styles.body} onScroll={loadOn}>
      {/* As wide as what follows. */}
      <div ref={setColumn} />
      {content}
      {isWaiting && (
        <div className={items.length > 0 ? styles.more : styles.state}>
          {items.length === 0 && <span>{l10n("searchNothingYet")}</span>}
          <Button onTap={loadOn}>{l10n("momentsMore")}</Button>
        </div>
      )}
      {(state === "loading" || state === "failed") && (
        <div className={items.length > 0 ? styles.more : styles.state}>
          {state === "loading" ? (
            <ProgressRing />
          ) : (
            <LoadFailure error={media.error} onRetry={() => media.retry()} />
          )}
        </div>
      )}
    </div>
  );
}

function Row({ message, kind, player }: { message: ChatMessage; kind: MediaKind; player: VoicePlayer }) {
  if (kind === "videos" && message.video) return <VideoRow message={message} />;
  if (kind === "music" && message.music) return <MusicRow message={message} />;
  if (message.voice) return <VoiceRow message={message} player={player} />;
  return message.document ? <DocumentRow message={message} /> : <LinkRow message={message} />;
}
