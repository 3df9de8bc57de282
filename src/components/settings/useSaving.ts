import { useState } from "react";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { showFailure } from "../overlay/showFailure.ts";

/** Has Telegram take what the user changed in the rows of a page, and knows which ones it hasn't answered yet. */
export function useSaving<Row>() {
  const [rows, setRows] = useState<readonly Row[]>([]);
  /** Resolves with false when it was refused; the user knows it then. */
  const save = async (row: Row, work: () => Promise<unknown>, failure: TextKey): Promise<boolean> => {
    setRows((present) => [...present, row]);
    try {
      await work();
      return true;
    } catch (error) {
      showFailure(error, failure);
      return false;
    } finally {
      setRows((present) => present.filter((other) => other !== row));
    }
  };
  return { save, isSaving: (row: Row) => rows.includes(row) };
}
