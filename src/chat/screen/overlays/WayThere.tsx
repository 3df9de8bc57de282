import { type ComponentProps, useEffectEvent, useLayoutEffect, useRef } from "react";

export interface WayThereProps extends ComponentProps<"div"> {
  /** Gives the keyboard to the list that the button leads through. */
  focusList: () => void;
}

/** A button that goes once it has led somewhere: the list gets the keyboard from it. */
export function WayThere({ focusList, ...holderProps }: WayThereProps) {
  const holder = useRef<HTMLDivElement>(null);
  const handOver = useEffectEvent(focusList);
  useLayoutEffect(() => {
    const element = holder.current!;
    return () => {
      if (element.contains(document.activeElement)) handOver();
    };
  }, []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever is writing keeps the keyboard
    <div ref={holder} onMouseDown={(event) => event.preventDefault()} {...holderProps} />
  );
}
