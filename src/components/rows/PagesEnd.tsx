import type { PagedList } from "../../base/PagedList.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { LoadFailure } from "../labels/LoadFailure.tsx";
import styles from "./PagesEnd.module.css";

/** What stands below a list that is still loaded, or couldn't be. */
export function PagesEnd({ list }: { list: PagedList<unknown> }) {
  const state = useSelector(list, () => list.state);
  if (state === "idle" || state === "complete") return null;
  return (
    <div className={styles.end}>
      {state === "loading" ? (
        <ProgressRing />
      ) : (
        <LoadFailure error={list.error} onRetry={() => void list.loadMore()} />
      )}
    </div>
  );
}
