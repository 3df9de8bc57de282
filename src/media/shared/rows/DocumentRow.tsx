import { DocumentFileRow } from "../../documents/DocumentFileRow.tsx";
import { MediaMenuButton } from "../MediaMenuButton.tsx";
import styles from "./MediaRow.module.css";
import type { RowProps } from "./MediaRow.tsx";

export function DocumentRow({ message }: RowProps) {
  return (
    <div className={styles.row}>
      <div className={styles.document}>
        {message.document && <DocumentFileRow document={message.document} preview={message.image} />}
      </div>
      <MediaMenuButton message={message} size={18} color="var(--color-secondary-label)" />
    </div>
  );
}
