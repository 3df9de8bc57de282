import type { ComponentProps, RefObject } from "react";
import { SearchField } from "../frosted/SearchField.tsx";
import styles from "./RowSearch.module.css";
import type { RowKeys } from "./VirtualRows.tsx";

interface RowSearchProps extends ComponentProps<typeof SearchField> {
  keys: RefObject<RowKeys | null>;
}

/** A field above a list, whose arrow keys walk through the rows. */
export function RowSearch({ keys, ...field }: RowSearchProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the field within takes the focus
    <div className={styles.search} onKeyDown={(event) => keys.current?.onKeyDown(event)}>
      <SearchField {...field} />
    </div>
  );
}
