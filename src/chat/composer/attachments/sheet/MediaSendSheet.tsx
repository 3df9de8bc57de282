import { type ReactNode, useEffect } from "react";
import { classNames } from "../../../../base/classNames.ts";
import { useSelector } from "../../../../base/useSelector.ts";
import { Button } from "../../../../components/controls/Button.tsx";
import { IconButton } from "../../../../components/controls/IconButton.tsx";
import { startAtEnd } from "../../../../components/controls/startAtEnd.ts";
import { AppIcon } from "../../../../components/icons/AppIcon.tsx";
import { confirmDialog } from "../../../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../../../components/overlay/showFailure.ts";
import { useDialogAction } from "../../../../components/overlay/useDialogAction.ts";
import { Pressable } from "../../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../../l10n/useL10n.ts";
import { useLeaving } from "../../../../navigation/useLeaving.ts";
import { useNavigator } from "../../../../navigation/usePage.ts";
import { shortFileName } from "../../../../records/parse/text/shortFileName.ts";
import text from "../../../../theme/text.module.css";
import { maySend } from "../../../maySend.ts";
import type { ChatViewModel } from "../../../model/ChatViewModel.ts";
import type { MediaSendResult } from "../../../model/records/MediaSendResult.ts";
import { SenderChooser } from "../../bar/SenderChooser.tsx";
import { excessOf } from "../../text/excessOf.ts";
import { mayGoAsTheyAre } from "../files/mayGoAsTheyAre.ts";
import { postedKind } from "../files/postedKind.ts";
import { waitForCopies } from "../files/waitForCopies.tsx";
import { editPhoto } from "./editPhoto.ts";
import { ItemPreview } from "./ItemPreview.tsx";
import type { MediaBatch } from "./MediaBatch.ts";
import styles from "./MediaSendSheet.module.css";
import { ThumbnailStrip } from "./ThumbnailStrip.tsx";

interface MediaSendSheetProps {
  vm: ChatViewModel;
  batch: MediaBatch;
  onSend: (result: MediaSendResult) => void;
  /** The user doesn't want to send them. */
  onDiscard: () => void;
}

/** Files on their way into a chat: which, in which order, how, and with what words. */
export function MediaSendSheet({ vm, batch, onSend, onDiscard }: MediaSendSheetProps) {
  const { t, l10n } = useL10n();
  const navigator = useNavigator();
  const caption = useSelector(batch, (model) => model.caption);
  const items = useSelector(batch, (model) => model.items, sameItems);
  const current = useSelector(batch, (model) => model.current);
  const canEdit = useSelector(batch, (model) => model.canEdit);
  const tooLong = useSelector(batch, (model) =>
    model.sendAsFile ? undefined : model.items.find(({ file }) => file.isTooLong)?.file.name,
  );
  const excess = excessOf(caption, vm.maxCaptionLength);
  const title = items.length === 1 ? t("composerSend") : t("mediaSendSendCount", { value1: items.length });

  const failing = async (work: Promise<unknown>) => {
    await work.catch(showFailure);
    return false;
  };
  const send = async () => {
    const paths = await waitForCopies(
      items.map(({ file }) => file),
      vm,
    );
    if (!paths) return;
    if (!(await mayGoAsTheyAre(batch.compressed))) return;
    if (!batch.sendAsFile && !vm.allows("sticker") && vm.allows("photo")) {
      const moving = batch.items.filter(({ kind }) => kind === "animation");
      if (moving.length > 0 && !(await confirmDialog(asPhotos))) return;
      for (const { file } of moving) file.sendStill();
    }
    const kinds = batch.items.map(({ kind }) => postedKind(kind, batch.sendAsFile));
    if (!(await maySend(vm, { kinds }))) return;
    onSend(await batch.finish());
  };
  const sending = useDialogAction(() => failing(send()), onDiscard);
  const editing = useDialogAction(() => failing(editPhoto(batch, navigator)), onDiscard);
  const leave = useLeaving({
    isBusy: sending.isBusy,
    isWritten: () => batch.isWritten,
    question: batch.isFilm ? "composerDiscardRecording" : undefined,
    onLeave: onDiscard,
  });
  useEffect(() => {
    // The program ended in the middle of a drawing.
    if (batch.edits) editing.run(undefined);
  }, [batch]);
  return (
    <div className={styles.sheet} data-theme="dark">
      <div className={styles.bar}>
        <IconButton icon="close" label={l10n("commonClose")} target={48} onTap={leave} />
        <h1 className={classNames(text.title, styles.title)}>{title}</h1>
        <SenderChooser identities={vm.identities} className={styles.sender} />
      </div>
      <ItemPreview key={`${current.file.key} ${current.editedPath}`} item={current} />
      <div aria-live="polite" className={classNames(text.footnote, styles.note)}>
        {tooLong && t("mediaSendTooLong", { value1: shortFileName(tooLong) })}
      </div>
      {items.length > 1 && <ThumbnailStrip batch={batch} items={items} />}
      <div className={styles.tools}>
        <Choices batch={batch} />
        {canEdit && (
          // It stays enabled while the editor opens: the keyboard comes back to it.
          <Pressable className={styles.edit} disabled={sending.isBusy} onTap={() => editing.run(undefined)}>
            <AppIcon icon="pencil" size={18} />
            {t("mediaSendEdit")}
          </Pressable>
        )}
      </div>
      <Caption value={caption} onChange={(value) => batch.write(value)} />
      <div aria-live="polite" className={styles.excess}>
        {excess > 0 && t("composerTooLong", { value1: excess })}
      </div>
      <Button
        kind="primary"
        className={styles.send}
        busy={sending.isBusy}
        disabled={excess > 0 || editing.isBusy}
        onTap={() => sending.run(undefined)}
      >
        {title}
      </Button>
    </div>
  );
}

/** Some groups take photos, and nothing that moves by itself. */
const asPhotos = { title: "mediaSendNothingMoving", confirmText: "composerSend" } as const;

function sameItems(one: MediaBatch["items"], other: MediaBatch["items"]): boolean {
  return one.length === other.length && one.every((item, index) => item === other[index]);
}

/** How the files go out. */
function Choices({ batch }: { batch: MediaBatch }) {
  const { t } = useL10n();
  const showsQuality = useSelector(batch, (model) => model.showsQuality);
  const chosen = useSelector(batch, (model) => (model.sendAsFile ? "file" : model.quality));
  const chip = (isChosen: boolean, label: ReactNode, choose: () => void) => (
    <Pressable
      className={classNames(styles.chip, isChosen && styles.chosen)}
      aria-pressed={isChosen}
      onTap={choose}
    >
      {label}
    </Pressable>
  );
  return (
    <>
      {showsQuality &&
        chip(chosen === "compressed", t("mediaSendCompress"), () => batch.setQuality("compressed"))}
      {showsQuality &&
        chip(chosen === "original", t("mediaSendOriginal"), () => batch.setQuality("original"))}
      {chip(chosen === "file", t("mediaSendAsFile"), () => batch.setSendAsFile())}
    </>
  );
}

function Caption({ value, onChange }: { value: string; onChange: (value: string) => void }) {
  const { t } = useL10n();
  const hint = t("imageEditDescriptionPlaceholder");
  return (
    <textarea
      autoComplete="off"
      ref={startAtEnd}
      className={classNames(text.body, styles.caption)}
      // biome-ignore lint/a11y/noAutofocus: it is what there is to write here
      autoFocus
      rows={1}
      dir="auto"
      aria-label={hint}
      placeholder={hint}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}
