import type { MessageAction } from "../MessageAction.ts";

/** How the actions of a message stand: large letters need large cells, and a narrow window has room for fewer beside each other. */
export interface MenuShape {
  readonly columns: number;
  /** The side of the square that each action has. */
  readonly cell: number;
  /** How wide the columns are, for a grid. */
  readonly columnWidths: string;
  readonly width: number;
  readonly height: number;
}

/** A reason above the actions needs the room of so many. */
const noteColumns = 4;
const cellSide = 58;
/** How much wider the column is in which "Save to Saved Messages" stands on two lines. */
const longLabel = 20;
const lineHeight = 16.5;
const padding = { x: 20, y: 24 };

export function menuShape(
  actions: readonly MessageAction[],
  hasNote: boolean,
  fontScale: number,
  room: number,
): MenuShape {
  const count = actions.length;
  const scale = Math.max(1, fontScale);
  const cell = cellSide * scale;
  const long = actions.indexOf("save");
  const more = long < 0 ? 0 : longLabel * scale;
  const wished = count <= 4 ? Math.max(1, count) : count <= 8 ? 4 : 5;
  const fitting = Math.max(1, Math.floor((room - padding.x - more) / cell));
  const columns = Math.min(wished, fitting);
  const rows = Math.ceil(count / columns);
  return {
    columns,
    cell,
    columnWidths: Array.from(
      { length: columns },
      (_, column) => `${column === long % columns ? cell + more : cell}px`,
    ).join(" "),
    width: (hasNote ? Math.max(columns, Math.min(noteColumns, fitting)) : columns) * cell + more + padding.x,
    height: rows * cell + (rows - 1) * lineHeight + padding.y + (hasNote ? 40 : 0),
  };
}
