import { useEffect, useMemo, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { reportError } from "../../../base/reportError.ts";
import styles from "./Latex.module.css";

type Draw = typeof import("./drawFormula.ts").drawFormula;

let draw: Draw | undefined;
let loading: Promise<void> | undefined;

interface LatexProps {
  source: string;
  /** Set on its own, large, not within a line. */
  isDisplay?: boolean;
  className?: string;
}

/** A TeX formula; its source where it can't be drawn. */
export function Latex({ source, isDisplay = false, className }: LatexProps) {
  const drawNow = useDraw();
  const html = useMemo(() => drawNow?.(source, isDisplay), [drawNow, source, isDisplay]);
  if (html === undefined) return <span className={className}>{source}</span>;
  return (
    <span dir="ltr" className={classNames(styles.formula, className)}>
      <span aria-hidden className={styles.source}>
        {source}
      </span>
      <span className={styles.drawn} dangerouslySetInnerHTML={{ __html: html }} />
    </span>
  );
}

/** The renderer is large and rarely needed: it comes with the first formula. */
function useDraw(): Draw | undefined {
  const [, redraw] = useState(false);
  useEffect(() => {
    if (draw) return;
    loading ??= import("./drawFormula.ts").then((module) => {
      draw = module.drawFormula;
    });
    loading.then(
      () => redraw(true),
      (error) => {
        loading = undefined;
        reportError(error);
      },
    );
  }, []);
  return draw;
}
