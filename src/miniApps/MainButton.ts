/** The large button below a mini app, as that has set it up. */
export interface MainButton {
  readonly text: string;
  readonly isActive: boolean;
  readonly isBusy: boolean;
  /** The program's own colours when absent. */
  readonly color?: string;
  readonly textColor?: string;
}

/** Two lines of a wide window hold less. The browser would need long to lay out a text without end. */
const maxLetters = 500;

/** Null when there is nothing to show. */
export function parseMainButton(fields: Readonly<Record<string, unknown>>): MainButton | null {
  const { text, is_visible, is_active, is_progress_visible, color, text_color } = fields;
  if (is_visible !== true || typeof text !== "string" || text.trim() === "") return null;
  return {
    text: text.slice(0, maxLetters),
    isActive: is_active !== false,
    isBusy: is_progress_visible === true,
    color: colorIn(color),
    textColor: colorIn(text_color),
  };
}

function colorIn(value: unknown): string | undefined {
  const digits = typeof value === "string" ? /^#?([0-9a-f]{6})$/i.exec(value.trim())?.[1] : undefined;
  return digits && `#${digits}`;
}
