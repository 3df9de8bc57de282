import { useEffect, useState } from "react";
import { delay } from "../../../../base/timing.ts";
import { Button } from "../../../../components/controls/Button.tsx";
import { ProgressRing } from "../../../../components/controls/ProgressRing.tsx";
import { FrostedSurface } from "../../../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../../../components/overlay/Modal.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { useL10n } from "../../../../l10n/useL10n.ts";
import type { ChatViewModel } from "../../../model/ChatViewModel.ts";
import type { PickedFile } from "./PickedFile.ts";
import styles from "./waitForCopies.module.css";

const unnoticedMs = 400;

/**
 * The paths of files once all are in the host; undefined when the user won't wait for it. Fails with the reason when one
 * can't be copied.
 */
export async function waitForCopies(
  files: readonly PickedFile[],
  vm: Pick<ChatViewModel, "isDisposed" | "resources">,
): Promise<readonly string[] | undefined> {
  const copies = Promise.all(files.map((file) => file.path()));
  const end = copies.then(
    () => true,
    () => true,
  );
  if (await Promise.race([end, delay(unnoticedMs).then(() => false)])) return copies;
  if (vm.isDisposed) return undefined;
  const isOver = await showModal<boolean>(
    "dialog",
    (close) => {
      void end.then(close);
      return <CopyProgress files={files} onCancel={() => close(false)} />;
    },
    // They were meant for this chat.
    { label: AppStrings.t("imageEditProcessing"), owner: vm.resources },
  );
  return isOver ? copies : undefined;
}

function CopyProgress({ files, onCancel }: { files: readonly PickedFile[]; onCancel: () => void }) {
  const { l10n } = useL10n();
  const [arrived, setArrived] = useState(() => arrivedOf(files));
  useEffect(() => {
    const listeners = files.map((file) => file.addListener(() => setArrived(arrivedOf(files))));
    return () => {
      for (const listener of listeners) listener.dispose();
    };
  }, [files]);
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding={20} border shadow className={styles.card}>
      <ProgressRing fraction={arrived} size={44} stroke={4} trackColor="var(--color-control-fill)" />
      <span>{l10n("imageEditProcessing")}</span>
      <Button autoFocus onTap={onCancel}>
        {l10n("countryPickerCancel")}
      </Button>
    </FrostedSurface>
  );
}

function arrivedOf(files: readonly PickedFile[]): number {
  const sum = (count: (file: PickedFile) => number) => files.reduce((all, file) => all + count(file), 0);
  return (
    sum((file) => file.size * file.arrived) /
    Math.max(
      1,
      sum((file) => file.size),
    )
  );
}
