import { type ComponentProps, type RefObject, useImperativeHandle, useRef } from "react";
import { useTypingAnywhere } from "../controls/useTypingAnywhere.ts";
import { SearchField } from "../frosted/SearchField.tsx";
import styles from "./RowSearch.module.css";
import type { RowKeys } from "./VirtualRows.tsx";

interface RowSearchProps extends ComponentProps<typeof SearchField> {
  keys: RefObject<RowKeys | null>;
}

/** A field above a list that is there to be searched: it takes what is typed anywhere on its page. */
export function RowSearch({ ref, ...field }: RowSearchProps) {
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => input.current!);
  useTypingAnywhere(() => input.current);
  return (
    <div className={styles.search}>
      <SearchField ref={input} {...field} />
    </div>
  );
}
