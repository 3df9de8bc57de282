import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { useSelector } from "../base/useSelector.ts";
import { SpokenText } from "../components/labels/SpokenText.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { beginGesture, type EditGesture } from "./beginGesture.ts";
import { CropFrame } from "./crop/CropFrame.tsx";
import { dragCrop } from "./crop/crop.ts";
import styles from "./EditingArea.module.css";
import type { ImageEditor, LoadedPicture } from "./ImageEditor.ts";
import { PictureOnScreen } from "./PictureOnScreen.ts";
import { writeText } from "./writeText.ts";

/** In pixels of the screen. */
const keyStep = 10;

const directions: Readonly<Record<string, readonly [number, number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** The picture, what is drawn on it, and the crop. Fingers and keys work on it with the chosen tool. */
export function EditingArea({ editor, picture }: { editor: ImageEditor; picture: LoadedPicture }) {
  const { l10n } = useL10n();
  const turns = useSelector(editor, (model) => model.turns);
  const isSaving = useSelector(editor, (model) => model.isSaving);
  const frame = useRef<HTMLDivElement>(null);
  const layers = useRef<HTMLDivElement>(null);
  const gesture = useRef<EditGesture>(null);
  const [told, setTold] = useState("");

  useLayoutEffect(() => layers.current!.replaceChildren(...picture.layers), [picture]);

  const onScreen = () => new PictureOnScreen(frame.current!, editor.size);
  const onPointerDown = (event: PointerEvent) => {
    if (gesture.current || event.button !== 0) return;
    gesture.current = beginGesture(editor, onScreen, event.nativeEvent);
    if (gesture.current) event.currentTarget.setPointerCapture(event.pointerId);
  };
  const onPointerMove = (event: PointerEvent) => {
    if (gesture.current?.pointerId === event.pointerId) gesture.current.move?.(event.nativeEvent);
  };
  const onPointerEnd = (event: PointerEvent) => {
    if (gesture.current?.pointerId !== event.pointerId) return;
    const { end } = gesture.current;
    gesture.current = null;
    end?.(event.type === "pointerup");
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const direction = directions[event.key];
    const { crop, size, tool, isAvatar } = editor;
    if (tool === "text" && event.key === "Enter") {
      event.preventDefault();
      const middle = { x: crop.x + crop.width / 3, y: crop.y + crop.height / 2 };
      void writeText(editor, middle, onScreen().scale);
    } else if (tool === "crop" && direction) {
      event.preventDefault();
      const step = keyStep * onScreen().scale;
      // Growing and shrinking keep the shape of a square.
      const isGrowing = event.shiftKey;
      const [x, y] =
        isGrowing && isAvatar ? [direction[0] + direction[1], direction[0] + direction[1]] : direction;
      const by = { x: x * step, y: y * step };
      const next = dragCrop(crop, isGrowing ? "bottomRight" : "move", by, size, isAvatar);
      editor.setCrop(next);
      setTold([next.width, next.height].map(Math.round).join(" × "));
    }
  };
  const { width, height } = editor.size;
  const shape = { "--ratio": width / height, "--turns": turns } as CSSProperties;
  return (
    <div
      className={styles.area}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: keys move the crop and place texts
      tabIndex={0}
      role="application"
      aria-label={l10n("composerImage")}
      aria-keyshortcuts="ArrowLeft ArrowRight ArrowUp ArrowDown Shift+ArrowLeft Shift+ArrowRight Shift+ArrowUp Shift+ArrowDown Enter"
      inert={isSaving}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={onPointerEnd}
      onPointerCancel={onPointerEnd}
      onKeyDown={onKeyDown}
    >
      <div className={styles.space}>
        <div ref={frame} className={styles.frame} style={shape}>
          <div ref={layers} className={styles.layers} data-is-sideways={turns % 2 === 1 || undefined} />
          <CropFrame editor={editor} />
        </div>
      </div>
      <SpokenText>{told}</SpokenText>
    </div>
  );
}
