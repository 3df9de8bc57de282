/*
 * Paints an icon with rounded corners and a count badge onto a canvas and returns it as a data
 * URL. The caller limits the count, as the badge has widths for one and two digits.
 */
import { AppTheme } from "../../theme/colors/AppTheme.ts";
import { cssColor } from "../../theme/colors/argb.ts";

const size = 64;

/** The icon with a count of at most two digits in its lower right corner, as the address of a picture. */
export async function drawBadge(icon: string, count: number): Promise<string> {
  const picture = new Image(size, size);
  picture.src = icon;
  // Drawing an image that hasn't loaded yet would leave the canvas without the icon.
  await picture.decode();
  const canvas = document.createElement("canvas");
  canvas.width = size;
  canvas.height = size;
  const pen = canvas.getContext("2d");
  if (!pen) throw new Error("The window's icon can't be drawn");
  pen.beginPath();
  pen.roundRect(0, 0, size, size, size * 0.27);
  // The clip rounds the icon's corners. Restoring afterwards lifts it, otherwise it would also cut
  // the badge, which reaches into the corner.
  pen.save();
  pen.clip();
  pen.drawImage(picture, 0, 0, size, size);
  pen.restore();

  const label = String(count);
  const height = 38;
  // One digit gets a 38 by 38 circle, two get a pill 46 wide whose left edge lies at 64 - 46 = 18.
  const width = label.length > 1 ? 46 : height;
  pen.beginPath();
  pen.roundRect(size - width, size - height, width, height, height / 2);
  pen.fillStyle = cssColor(AppTheme.unreadBadge);
  pen.fill();
  pen.fillStyle = "#fff";
  pen.font = "bold 30px system-ui, sans-serif";
  pen.textAlign = "center";
  pen.textBaseline = "middle";
  pen.fillText(label, size - width / 2, size - height / 2 + 2);
  return canvas.toDataURL();
}
