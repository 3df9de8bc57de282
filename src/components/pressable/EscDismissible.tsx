import { type KeyboardEvent, type ReactNode, useEffect, useRef } from "react";

interface EscDismissibleProps {
  onDismiss: () => void;
  children: ReactNode;
  className?: string;
}

/** Closes a page or panel when Escape is pressed inside it. */
export function EscDismissible({ onDismiss, children, className }: EscDismissibleProps) {
  const holder = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = holder.current!;
    // Escape works at once; a field inside that took the keyboard already keeps it.
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
  }, []);

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || event.repeat || event.defaultPrevented || event.nativeEvent.isComposing)
      return;
    event.preventDefault();
    event.stopPropagation();
    onDismiss();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to what its content leaves over
    <div ref={holder} tabIndex={-1} className={className} style={{ outline: "none" }} onKeyDown={onKeyDown}>
      {children}
    </div>
  );
}
