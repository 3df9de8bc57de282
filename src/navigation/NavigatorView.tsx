import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { appNavigator, type Navigator, type PageEntry } from "./Navigator.ts";
import styles from "./NavigatorView.module.css";
import { PageErrorBoundary } from "./PageErrorBoundary.tsx";
import type { PageRef } from "./Pages.ts";
import { pageView } from "./pageViews.ts";
import { useBackSwipe } from "./useBackSwipe.ts";
import { NavigatorContext, PageContext, titleIdOf, usePageBackOf } from "./usePage.ts";

/** Draws a stack: all its pages stay alive, only the one on top is shown and can be reached. */
export function NavigatorView({ navigator, children }: { navigator: Navigator; children: ReactNode }) {
  const entries = useSelector(navigator, (model) => model.entries);
  const [presentBefore] = useState(entries);
  return (
    <NavigatorContext value={navigator}>
      <div className={styles.stack}>
        {entries.map((entry, index) => (
          <PageFrame
            key={entry.key}
            entry={entry}
            isCovered={index < entries.length - 1}
            isStill={presentBefore.includes(entry)}
            // Over the whole window it is no part of what lies below.
            isMain={navigator === appNavigator && entry.page !== null}
          >
            {entry.page ? (
              <PageContent page={entry.page} />
            ) : (
              <PageErrorBoundary>{children}</PageErrorBoundary>
            )}
          </PageFrame>
        ))}
      </div>
    </NavigatorContext>
  );
}

interface PageFrameProps {
  entry: PageEntry;
  isCovered: boolean;
  /** It was open before the stack was drawn: it doesn't come in. */
  isStill: boolean;
  /** What screen readers go to first. */
  isMain: boolean;
  children: ReactNode;
}

function PageFrame(props: PageFrameProps) {
  const { entry, isCovered } = props;
  const frame = useRef<HTMLDivElement>(null);
  // A page that is uncovered again gives the keyboard back to where it was.
  const focused = useRef<Element | null>(null);
  const wasCovered = useRef(false);
  const isOpened = entry.page !== null;
  // A page that opens takes the keyboard: else it would stay with what now lies below.
  useEffect(() => (isOpened ? takeFocusWithName(frame.current!) : undefined), [isOpened]);
  useLayoutEffect(() => {
    const element = frame.current!;
    if (isCovered) {
      wasCovered.current = true;
      return;
    }
    // Not while React takes the page above away: it tells nobody of the focus then.
    if (wasCovered.current) (focused.current as HTMLElement | null)?.focus({ preventScroll: true });
    wasCovered.current = false;
    const remember = () => {
      focused.current = document.activeElement;
    };
    element.addEventListener("focusin", remember);
    return () => element.removeEventListener("focusin", remember);
  }, [isCovered]);
  const back = usePageBackOf(entry);
  const swipe = useBackSwipe(back);
  const Frame = props.isMain ? "main" : "div";
  return (
    <Frame
      ref={frame}
      className={styles.page}
      data-presentation={entry.page ? entry.presentation : undefined}
      data-covered={isCovered || undefined}
      data-still={props.isStill || undefined}
      inert={isCovered}
      {...(isOpened && { tabIndex: -1, "aria-labelledby": titleIdOf(entry) })}
      role={isOpened && !props.isMain ? "group" : undefined}
      {...swipe}
    >
      <PageContext value={entry}>{props.children}</PageContext>
    </Frame>
  );
}

/** Gives a page the keyboard once its view is there: before that it has no name, and screen readers say nothing. */
function takeFocusWithName(frame: HTMLElement): () => void {
  const take = () => {
    if (!frame.hasChildNodes()) return;
    views.disconnect();
    if (!frame.contains(document.activeElement)) frame.focus({ preventScroll: true });
  };
  const views = new MutationObserver(take);
  views.observe(frame, { childList: true });
  take();
  return () => views.disconnect();
}

/** A page where it stands, without a stack of its own. */
export function PageContent({ page }: { page: PageRef }) {
  return (
    <PageErrorBoundary>
      <PageView page={page} />
    </PageErrorBoundary>
  );
}

function PageView({ page }: { page: PageRef }) {
  const View = pageView(page.name);
  return <View {...page.input} />;
}
