import { useState } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { LazyRows } from "../../src/components/rows/LazyRows.tsx";
import "../../src/theme/theme.css";

function List({ names }: { names: readonly string[] }) {
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  return (
    <div id="scroller" ref={setScroller} style={{ height: 400, overflow: "auto", overflowAnchor: "none" }}>
      {scroller && (
        <LazyRows
          scroller={scroller}
          label="Names"
          count={names.length}
          rowHeight={40}
          isMeasured
          keyAt={(index) => names[index]!}
          onNearEnd={() => {}}
          loaded={names}
        >
          {(index) => <div style={{ height: 30 + 7 * (names[index]!.length % 9) }}>{names[index]}</div>}
        </LazyRows>
      )}
    </div>
  );
}

const root = createRoot(document.getElementById("root")!);
const handles = { show: (names: readonly string[]) => flushSync(() => root.render(<List names={names} />)) };
export type Handles = typeof handles;
Object.assign(window, { handles });
