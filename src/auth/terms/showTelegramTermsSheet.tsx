import { showModal } from "../../components/overlay/Modal.ts";
import { TermsSheet } from "./TermsSheet.tsx";

interface TermsSheetOptions {
  isDismissible?: boolean;
  enableDrag?: boolean;
  /** Runs before the sheet closes, which it only does when this succeeds. */
  onAccept?: () => Promise<void>;
}

/** Asks the user to agree to the terms; resolves when the sheet closes. It stores nothing by itself. */
export async function showTelegramTermsSheet(options: TermsSheetOptions = {}): Promise<void> {
  const { isDismissible = true, enableDrag = true, onAccept } = options;
  await showModal(
    "sheet",
    (close) => (
      <TermsSheet
        onAccept={async () => {
          await onAccept?.();
          close();
        }}
      />
    ),
    { isDismissible, isDraggable: enableDrag, isTall: true },
  );
}
