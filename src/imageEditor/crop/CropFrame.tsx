/*
 * Draws the frame and corners of the crop over the turned picture and follows the model's crop. It
 * only shows them: the dragging is worked out in `beginGesture`.
 */
import { useSelector } from "../../base/useSelector.ts";
import type { ImageEditor } from "../ImageEditor.ts";
import styles from "./CropFrame.module.css";

/**
 * Shares of the picture stay right when it is shown at another size: 250 of 1000 is 25%.
 */
const percent = (part: number, whole: number) => `${(part / whole) * 100}%`;

/** Shows what will be left of the picture: the rest is dim. */
export function CropFrame({ editor }: { editor: ImageEditor }) {
  const { x, y, width, height } = useSelector(editor, (model) => model.crop);
  const { size, isAvatar } = editor;
  const style = {
    left: percent(x, size.width),
    top: percent(y, size.height),
    width: percent(width, size.width),
    height: percent(height, size.height),
  };
  return (
    <div className={styles.crop} style={style} data-crop>
      <div className={styles.shape} data-is-round={isAvatar || undefined} />
      {["0 0", "0 100%", "100% 0", "100% 100%"].map((corner) => {
        const [left, top] = corner.split(" ");
        return <span key={corner} className={styles.corner} style={{ left, top }} />;
      })}
    </div>
  );
}
