import { type ReactNode, useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import type { ListedItems } from "../../base/PagedList.ts";
import { useSelector } from "../../base/useSelector.ts";
import { useAimedAt } from "../pressable/useAimedAt.ts";
import { LazyRows } from "./LazyRows.tsx";
import styles from "./PagedRows.module.css";
import { PagesEnd } from "./PagesEnd.tsx";
import { useSearchTop } from "./useSearchTop.ts";

interface PagedRowsProps<T> {
  list: ListedItems<T>;
  label: string;
  /** Before it is measured, or of each row when it isn't. */
  rowHeight: number;
  isMeasured?: boolean;
  keyOf: (item: T) => string | number;
  /** What stands there once it is certain that there is nothing. */
  empty: ReactNode;
  className?: string;
  children: (item: T) => ReactNode;
}

/** A scrolled list that comes in pages, or what a search finds: with its end, a failure, or that there is nothing. */
export function PagedRows<T>(props: PagedRowsProps<T>) {
  const { list, label, rowHeight, isMeasured, keyOf, empty, className, children } = props;
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const shown = useSelector(list, () => list.shown);
  const state = useSelector(list, () => list.state);
  const isStale = useSelector(list, () => list.isStale ?? false);
  const items = useAimedAt(
    scroller,
    useSelector(list, () => list.items),
  );
  useSearchTop(scroller, shown);
  useEffect(() => {
    if (list.items.length === 0) void list.loadMore();
  }, [list]);
  const isFaded = isStale && items.length > 0;
  return (
    <div ref={setScroller} className={classNames(styles.scroller, className)}>
      {scroller && items.length > 0 && (
        <div className={styles.found} aria-busy={isFaded || undefined}>
          <LazyRows
            scroller={scroller}
            label={label}
            count={items.length}
            rowHeight={rowHeight}
            isMeasured={isMeasured}
            keyAt={(index) => keyOf(items[index]!)}
            onNearEnd={() => void list.loadMore()}
            loaded={items}
          >
            {(index) => children(items[index]!)}
          </LazyRows>
        </div>
      )}
      {state === "complete" && items.length === 0 && empty}
      {(!isFaded || state === "failed") && <PagesEnd list={list} />}
    </div>
  );
}
