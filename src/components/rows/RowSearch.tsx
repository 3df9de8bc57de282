import type { ComponentProps, RefObject } from "react";
import { classNames } from "../../base/classNames.ts";
import { SearchField } from "../frosted/SearchField.tsx";
import styles from "./RowSearch.module.css";
import type { RowKeys } from "./VirtualRows.tsx";

interface RowSearchProps extends ComponentProps<typeof SearchField> {
  keys: RefObject<RowKeys | null>;
  /** The rows reach from edge to edge, on large screens too. */
  isWide?: boolean;
}

/** A field above a list, whose arrow keys walk through the rows. */
export function RowSearch({ keys, isWide = false, ...field }: RowSearchProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the field within takes the focus
    <div
      className={classNames(styles.search, isWide && styles.wide)}
      onKeyDown={(event) => keys.current?.onKeyDown(event)}
    >
      <SearchField {...field} />
    </div>
  );
}
