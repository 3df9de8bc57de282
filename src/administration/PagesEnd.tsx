/*
 * Draws the foot of a paged list: a ring while it loads, a failure with a retry button, or
 * nothing.
 */
import type { PagedList } from "../base/PagedList.ts";
import { useSelector } from "../base/useSelector.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { refusalText } from "../l10n/refusalText.ts";
import page from "./page.module.css";

/** What stands below a list that is still loaded, or couldn't be. */
export function PagesEnd({ list }: { list: PagedList<unknown> }) {
  const state = useSelector(list, () => list.state);
  // Whatever passes this line and isn't "loading" is shown as a failure, so a new state of the
  // list needs its own case.
  if (state === "idle" || state === "complete") return null;
  return (
    <div className={page.end}>
      {state === "loading" ? (
        <ProgressRing />
      ) : (
        <LoadFailure reason={refusalText(list.error)} onRetry={() => void list.loadMore()} />
      )}
    </div>
  );
}
