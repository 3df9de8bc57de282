/*
 * Draws the page that the font pickers share: header, optional search, a virtual list of rows, and
 * the pill of a running download. The caller owns the options and the download, and decides what a
 * choice does; this component filters the options by the query, marks the chosen, loading and
 * failed ones and passes taps on. Where there are no rows to show, a single state takes the place
 * of the list.
 */
import { type ReactNode, useRef, useState } from "react";
import { NameQuery } from "../../../base/names/NameQuery.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { EmptyState } from "../../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../../components/labels/LoadFailure.tsx";
import { NavHeader } from "../../../components/NavHeader.tsx";
import { RowSearch } from "../../../components/rows/RowSearch.tsx";
import { type RowKeys, VirtualRows } from "../../../components/rows/VirtualRows.tsx";
import { listed } from "../../../l10n/listed.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { usePageState } from "../../../navigation/usePage.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { DownloadPill } from "./DownloadPill.tsx";
import type { FontOption } from "./FontOption.ts";
import styles from "./FontPicker.module.css";
import { FontRow, fontRowHeight } from "./FontRow.tsx";
import type { FontDownload } from "./useFontDownload.ts";

interface FontPickerProps {
  title: TextKey;
  /** Undefined until they are there. */
  options: readonly FontOption[] | undefined;
  /**
   * Has an effect only together with onRetry, and only while there are no rows to show.
   */
  hasFailed?: boolean;
  onRetry?: () => void;
  /**
   * Compared with the ids of the options. One that matches none simply leaves every row unmarked.
   */
  chosenId?: string;
  /**
   * Called for each tap or opening, also of the chosen row and during a download; the caller has
   * to sort those out.
   */
  onChoose: (option: FontOption) => void;
  download: FontDownload;
  isSearchable?: boolean;
  /** Below the list. */
  children?: ReactNode;
}

/** A page with fonts of which one is chosen, however many there are. */
export function FontPicker(props: FontPickerProps) {
  const { title, options, chosenId, onChoose, download, isSearchable = false, children } = props;
  const { l10n } = useL10n();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [query, setQuery] = usePageState("query", "");
  // State and not a ref, so that the page renders again once the element exists and VirtualRows
  // gets it.
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // Links the search field to the list: VirtualRows fills it, and RowSearch is given it.
  const keys = useRef<RowKeys>(null);
  // Used twice below, as the scroller's padding and as what VirtualRows is told of it. The two
  // have to agree.
  const spaceAbove = isSearchable ? 6 : 14;
  const wanted = new NameQuery(query);
  // Stays undefined while the options are, which tells loading apart from an empty result. The row
  // that failed last gets a copy with another status, so the caller's options aren't changed.
  const found =
    options &&
    wanted
      .find(options, (option) => wanted.likeness(option.title))
      .map((option) =>
        option.id === download.failedId ? { ...option, status: "appearanceDownloadFailed" } : option,
      );
  // Back to the top first, as the place scrolled to in the old result means nothing in the new
  // one.
  const search = (next: string) => {
    scroller?.scrollTo(0, 0);
    setQuery(next);
  };

  // Seen only when no row is. The ring stands for options that aren't there yet, a failure goes
  // before it, and the empty state needs options that were loaded.
  let content: ReactNode = <ProgressRing />;
  if (props.hasFailed && props.onRetry) content = <LoadFailure onRetry={props.onRetry} />;
  else if (found) content = <EmptyState title="appearanceNoMatchingFonts" icon="textFont" compact />;
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title={title} />
      {isSearchable && (
        <RowSearch keys={keys} value={query} placeholder="appearanceSearchFont" onChange={search} />
      )}
      <div ref={setScroller} className={styles.scroller} style={{ paddingTop: spaceAbove }}>
        {found && found.length > 0 ? (
          <>
            {/* Not blurred: behind thousands of rows that takes most of a frame. */}
            <FrostedSurface cornerRadius={22} border shadow style={{ backdropFilter: "none" }}>
              <VirtualRows
                ref={keys}
                scroller={scroller}
                count={found.length}
                rowHeight={fontRowHeight}
                spaceAbove={spaceAbove}
                label={l10n(title)}
                keyAt={(index) => found[index]!.id}
                labelAt={(index) => labelOf(found[index]!)}
                isSelected={(index) => found[index]!.id === chosenId}
                onOpen={(index) => onChoose(found[index]!)}
              >
                {(index) => (
                  <FontRow
                    option={found[index]!}
                    isChosen={found[index]!.id === chosenId}
                    isLoading={found[index]!.id === download.option?.id}
                    fraction={download.fraction}
                    isFirst={index === 0}
                    onTap={() => onChoose(found[index]!)}
                  />
                )}
              </VirtualRows>
            </FrostedSurface>
            {children}
          </>
        ) : (
          <div className={styles.state}>{content}</div>
        )}
      </div>
      <DownloadPill download={download} />
    </ChatWallpaperLayer>
  );

  /** Without the sample, which says nothing. */
  function labelOf({ title: name, detail, status, font }: FontOption): string {
    // With a font, the detail is the sample text and is left out: an installed Arial is read as
    // its name and status. An emoji font has no such font, so its licence and version are read
    // too.
    return listed(l10n(name), !font && detail, status && l10n(status));
  }
}
