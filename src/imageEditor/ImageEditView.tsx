/*
 * Shows the editing page and ties an `ImageEditor` to its surroundings. The model loads the
 * picture; its changes reach the view through selectors, and the caller through `onEdit` after a
 * short rest. Giving up and a finished save both end in `leave`, which withdraws the reported
 * edits before it closes the page. A failed save leaves the page open with the edits still in the
 * model.
 */
import { type KeyboardEvent, useEffect } from "react";
import { classNames } from "../base/classNames.ts";
import { commandKey } from "../base/commandKey.ts";
import { useSelector } from "../base/useSelector.ts";
import { IconButton } from "../components/controls/IconButton.tsx";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import type { Pages } from "../navigation/Pages.ts";
import { useLeaving } from "../navigation/useLeaving.ts";
import { useClosePage, usePageModel } from "../navigation/usePage.ts";
import { pageWork } from "../platform/pageWork.ts";
import text from "../theme/text.module.css";
import { EditingArea } from "./EditingArea.tsx";
import { ImageEditor } from "./ImageEditor.ts";
import styles from "./ImageEditView.module.css";
import { ToolBar } from "./ToolBar.tsx";

/** A dragged crop changes with every frame. */
const restMs = 200;

/** Crops, turns, paints and labels a picture; closes with the path of the edited copy. */
export function ImageEditView(input: Pages["imageEditor"]["input"]) {
  const { path, isSquareAvatar = false, edits, onEdit } = input;
  const { l10n } = useL10n();
  const close = useClosePage();
  const editor = usePageModel("editor", () => new ImageEditor(path, isSquareAvatar, edits));
  const picture = useSelector(editor, (model) => model.picture);
  const hasFailed = useSelector(editor, (model) => model.hasFailed);
  const isSaving = useSelector(editor, (model) => model.isSaving);

  useEffect(() => {
    // A model that has its picture isn't loaded again: `load` makes a new drawing and sets the
    // crop anew, so what was done since would be lost.
    if (!editor.picture) void editor.load();
  }, [editor]);
  useEffect(() => {
    if (!onEdit) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // An unset `timer` means that nothing waits to be told, which `leavePage` relies on. The
    // effect's cleanup doesn't stop a waiting timer, but a disposed editor tells nothing.
    const tell = () => {
      timer = undefined;
      if (!editor.isDisposed) onEdit(editor.edits);
    };
    // The page may be gone before the timer fires, so a waiting report is made at once.
    const leavePage = () => timer !== undefined && tell();
    const listener = editor.addListener(() => {
      // Each change starts the wait anew: a drag with a change every 16 ms is told once, 200 ms
      // after the last.
      clearTimeout(timer);
      timer = setTimeout(tell, restMs);
    });
    addEventListener("pagehide", leavePage);
    return () => {
      listener.dispose();
      removeEventListener("pagehide", leavePage);
    };
  }, [editor, onEdit]);

  const leave = (edited?: string) => {
    // There is nothing left to go on with, whether the edits were dropped or are in the copy now.
    onEdit?.(undefined);
    close(edited);
  };
  const giveUp = useLeaving({
    isBusy: false,
    // False while no picture is loaded, and again once all strokes and texts are undone and turns
    // and crop are back at their defaults.
    isWritten: () => editor.isEdited,
    question: "discardChangesQuestion",
    onLeave: leave,
  });
  const save = async () => {
    try {
      const saving = editor.save();
      // The user is done with it, and only the page has it yet.
      pageWork.add(saving);
      const edited = await saving;
      // Without a path the page stays: there was no picture, a save was already running, or the
      // editor was disposed meanwhile.
      if (edited) leave(edited);
    } catch (error) {
      showFailure(error);
    }
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // Ctrl or Cmd with Z undoes; with Shift added, which commonly means redo, the key is left
    // alone.
    if (commandKey(event) !== "z" || !(event.ctrlKey || event.metaKey) || event.shiftKey) return;
    event.preventDefault();
    editor.undo();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to what its content leaves over
    <div className={styles.page} data-theme="dark" onKeyDown={onKeyDown}>
      <div className={styles.header}>
        <IconButton icon="close" label={l10n("commonClose")} onTap={giveUp} />
        <h1 className={classNames(styles.title, text.title, text.oneLine)}>
          {l10n(isSquareAvatar ? "imageEditCropAvatar" : "imageEditTitle")}
        </h1>
        <IconButton
          icon="aspectRatio"
          label={l10n("imageEditResetCrop")}
          disabled={isSaving}
          onTap={() => editor.resetCrop()}
        />
        {!isSquareAvatar && (
          <IconButton
            icon="refresh"
            label={l10n("imageEditRotate")}
            disabled={isSaving}
            onTap={() => editor.rotate()}
          />
        )}
        <Pressable
          className={classNames(styles.done, text.bodyLarge)}
          disabled={isSaving || !picture}
          onTap={() => void save()}
        >
          {l10n(isSaving ? "imageEditProcessing" : "addMembersDone")}
        </Pressable>
      </div>
      {picture ? (
        <EditingArea editor={editor} picture={picture} />
      ) : (
        <div className={styles.waiting}>
          {hasFailed ? (
            <LoadFailure onRetry={() => void editor.load()} />
          ) : (
            <ProgressRing size={32} label={l10n("topicChatLoading")} />
          )}
        </div>
      )}
      <ToolBar editor={editor} />
    </div>
  );
}
