import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import { type ModalBuilder, type ModalOptions, showModal } from "./Modal.ts";
import styles from "./showAdaptiveSheet.module.css";

/** Shows a view on frosted glass that rises from the lower edge; resolves with its result. */
export function showAdaptiveSheet<T = void>(
  build: ModalBuilder<T>,
  options?: ModalOptions,
): Promise<T | undefined> {
  return showModal<T>(
    "sheet",
    (close) => (
      <FrostedSurface blur="thick" cornerRadius="28px 28px 0 0" border shadow className={styles.sheet}>
        {build(close)}
      </FrostedSurface>
    ),
    options,
  );
}
