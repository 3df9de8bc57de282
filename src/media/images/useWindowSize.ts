import { useEffect, useState } from "react";

const restMs = 200;

/** Another number each time the window came to rest at another size. */
export function useWindowSize(): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    let timer = 0;
    const onResize = () => {
      clearTimeout(timer);
      timer = window.setTimeout(() => setCount((last) => last + 1), restMs);
    };
    addEventListener("resize", onResize);
    return () => {
      clearTimeout(timer);
      removeEventListener("resize", onResize);
    };
  }, []);
  return count;
}
