/*
 * Shows the sheet in which a long post is written, with its header, toolbar, media and fields, and
 * sends the result to whoever opened it. The text lives in one state object and the pictures in
 * another, both made once and kept for as long as the view is mounted. Submitting ends any
 * composition, checks length and media, copies the files and then asks the caller to accept. Each
 * of these steps can refuse, which leaves the sheet open with its content.
 */
import { useEffect, useRef, useState } from "react";
import { sameData } from "../../../base/sameData.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useLeaving } from "../../../navigation/useLeaving.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import { mayGoAsTheyAre } from "../attachments/files/mayGoAsTheyAre.ts";
import { waitForCopies } from "../attachments/files/waitForCopies.tsx";
import { SenderChooser } from "../bar/SenderChooser.tsx";
import { excessOf } from "../text/excessOf.ts";
import { MediaStrip } from "./MediaStrip.tsx";
import { PickedMedia } from "./PickedMedia.ts";
import { RichTextComposerState } from "./RichTextComposerState.ts";
import styles from "./RichTextComposerView.module.css";
import { RichTextContent } from "./RichTextContent.tsx";
import { RichTextToolbar } from "./RichTextToolbar.tsx";
import type { RichTextComposerOptions, RichTextComposerResult } from "./showRichTextComposerSheet.tsx";

interface RichTextComposerViewProps extends RichTextComposerOptions {
  initialText: ComposedText;
  title: TextKey;
  onClose: (result?: RichTextComposerResult) => void;
}

export function RichTextComposerView(props: RichTextComposerViewProps) {
  const { initialText, title, submitText = "topicChatPublish", allowMedia = true, onClose } = props;
  const { hintText = "richTextComposerContentPlaceholder", maxLength = Number.POSITIVE_INFINITY } = props;
  const { l10n, t } = useL10n();
  // What the text is compared with to see whether anything was written. It goes through the same
  // reading and writing as the edited one, so that this alone makes no difference. It comes from
  // the initial text even when a kept one is shown, so a kept text that differs counts as written.
  const [first] = useState(() => new RichTextComposerState(initialText).toFormatted());
  const [state] = useState(() => new RichTextComposerState(props.keptText ?? initialText));
  const [media] = useState(() => new PickedMedia({ kept: props.pictures }));
  useEffect(() => () => media.dispose(), [media]);
  useKeeper(state, props.onChange);
  // Without a limit maxLength is infinite. The length is that of the whole post, with the Markdown
  // of its tables and the gaps between parts.
  const excess = useSelector(state, (model) => excessOf(model.toFormatted().text, maxLength));
  const result = useRef<RichTextComposerResult>(undefined);

  const { isBusy, run } = useDialogAction(
    async () => {
      // Comes before the text is read, so that a word still being composed is settled first.
      await state.activeBlock.editor?.finishComposition();
      const { text, entities } = state.toFormatted();
      if (excessOf(text, maxLength) > 0) {
        showToast("chatMessageTooLong");
        return false;
      }
      // The copies are waited for first, and only then is it asked whether the files may go as
      // they are. The text was read before both; the content is inert while this runs.
      if (!(await waitForCopies(media.items, props.vm)) || !(await mayGoAsTheyAre(media.items))) return false;
      const items = await media.copies();
      if (!items) return false;
      result.current = { text, entities, media: items };
      // Without an accept function, or when it gives undefined, the post counts as accepted.
      return (await props.accept?.(result.current)) ?? true;
    },
    () => {
      media.handOver();
      onClose(result.current);
    },
  );
  // Tells the end of a run from the first render, when isBusy is false too but nothing was
  // refused.
  const wasBusy = useRef(false);
  useEffect(() => {
    // It was refused: the user goes on where they were.
    if (wasBusy.current && !isBusy) state.activeBlock.editor?.focus();
    wasBusy.current = isBusy;
  }, [isBusy, state]);
  // Any picture counts, even without text. Text that is blank, or the same as at the start,
  // doesn't.
  const isWritten = () => {
    const text = state.toFormatted();
    return media.items.length > 0 || (text.text.trim() !== "" && !sameData(text, first));
  };
  const discard = () => {
    media.clear();
    props.onDiscard?.();
    onClose();
  };
  const cancel = useLeaving({ isBusy, isWritten, onLeave: discard });

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keeps the keyboard in the text */}
      <header className={styles.header} onMouseDown={(event) => event.preventDefault()}>
        <div className={styles.start}>
          <Pressable className={styles.cancel} disabled={isBusy} onTap={cancel}>
            {l10n("countryPickerCancel")}
          </Pressable>
          {!props.isEdit && <SenderChooser identities={props.vm.identities} />}
        </div>
        <h2 className={styles.title}>{l10n(title)}</h2>
        <Pressable className={styles.submit} aria-busy={isBusy} onTap={() => run(undefined)}>
          {isBusy ? <ProgressRing label={l10n(submitText)} /> : l10n(submitText)}
        </Pressable>
      </header>
      {/* What is on its way can't be changed any more: it would stay behind, or be there twice. */}
      <div className={styles.content} inert={isBusy}>
        <RichTextToolbar state={state} />
        {allowMedia && <MediaStrip media={media} />}
        <RichTextContent state={state} hint={l10n(hintText)} />
      </div>
      <div aria-live="polite">
        {excess > 0 && <div className={styles.excess}>{t("composerTooLong", { value1: excess })}</div>}
      </div>
    </>
  );
}

/** Tells every change of the text. */
function useKeeper(state: RichTextComposerState, onChange?: (text: ComposedText) => void): void {
  // Holds the newest callback, so that a new function on each render doesn't lead to a new
  // subscription.
  const tell = useRef(onChange);
  tell.current = onChange;
  useEffect(() => {
    let last = state.toFormatted();
    const subscription = state.addListener(() => {
      const text = state.toFormatted();
      // The state also tells of changes that leave the text alone, such as another block becoming
      // active. Those aren't passed on.
      if (sameData(text, last)) return;
      last = text;
      tell.current?.(text);
    });
    return () => subscription.dispose();
  }, [state]);
}
