import { type RefObject, useEffect, useMemo, useState } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";

const restMs = 5000;

export interface Controls {
  /** Shows them, and hides them a while after the last touch. */
  readonly reveal: () => void;
  /** They stay until the next `reveal`. */
  readonly keepShown: () => void;
  readonly toggle: () => void;
}

/** Whether the controls lie over the picture: they leave while the video plays and nobody touches them. */
export function useControls(
  player: VideoPlayer,
  view: RefObject<HTMLElement | null>,
): Controls & { readonly isVisible: boolean } {
  const [isVisible, setVisible] = useState(true);
  const isPlaying = useSelector(player, (model) => model.isPlaying);
  const controls = useMemo(() => {
    let timer = 0;
    const hide = () => {
      // Else the keyboard would go nowhere.
      if (view.current?.contains(document.activeElement)) view.current.focus({ preventScroll: true });
      setVisible(false);
    };
    const stop = () => clearTimeout(timer);
    const reveal = () => {
      stop();
      setVisible(true);
      timer = window.setTimeout(() => player.isPlaying && hide(), restMs);
    };
    const keepShown = () => {
      stop();
      setVisible(true);
    };
    return { reveal, keepShown, hide, stop };
  }, [player, view]);
  useEffect(() => {
    if (isPlaying) controls.reveal();
    else controls.keepShown();
    return controls.stop;
  }, [isPlaying, controls]);
  return {
    ...controls,
    isVisible,
    toggle: () => (isVisible ? controls.hide() : controls.reveal()),
  };
}
