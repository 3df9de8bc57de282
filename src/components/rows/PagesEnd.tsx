import type { ListedItems } from "../../base/PagedList.ts";
import { useSelector } from "../../base/useSelector.ts";
import { LoadFailure } from "../labels/LoadFailure.tsx";
import { LoadingNote } from "../labels/LoadingNote.tsx";
import styles from "./PagesEnd.module.css";

/** What stands below a list that is still loaded, or couldn't be. */
export function PagesEnd({ list }: { list: ListedItems<unknown> }) {
  const state = useSelector(list, () => list.state);
  const isStale = useSelector(list, () => list.isStale ?? false);
  if (state === "idle" || state === "complete") return null;
  return (
    <div className={styles.end} data-stale={(isStale && state === "failed") || undefined}>
      {state === "loading" ? (
        <LoadingNote />
      ) : (
        <LoadFailure error={list.error} onRetry={() => void list.retry()} />
      )}
    </div>
  );
}
