import { type FocusEvent, useLayoutEffect, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { giveFocusTo } from "../../components/overlay/focus.ts";
import type { MainViewState } from "../main/MainViewState.ts";
import { type MainTabItem, messagesTab } from "../main/tabs.ts";

/** The keyboard follows into what is opened beside a list, and returns to the list once that is closed. */
export function usePaneFocus(state: MainViewState, { id }: MainTabItem) {
  const main = useRef<HTMLElement>(null);
  const lastInList = useRef<Element | null>(null);
  const hasChat = useSelector(state, ({ selection }) => id === messagesTab && selection !== null);
  const isCovered = useSelector(state.detailOf(id), ({ canPop }) => canPop);
  const isOpen = hasChat || isCovered;
  useLayoutEffect(() => {
    const focused = document.activeElement;
    const isLost = focused === document.body || focused === main.current;
    if (!isOpen && isLost && lastInList.current) giveFocusTo([lastInList.current]);
  }, [isOpen]);
  return {
    main,
    remember: (event: FocusEvent) => {
      lastInList.current = event.target;
    },
    // Before the chat is there: its messages take the keyboard only from what lies around them.
    enter: () => main.current?.focus({ preventScroll: true }),
  };
}
