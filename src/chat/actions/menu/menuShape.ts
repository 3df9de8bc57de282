/** How the actions of a message stand: large letters need large cells, and a narrow window has room for fewer beside each other. */
export interface MenuShape {
  readonly columns: number;
  /** The side of the square that each action has. */
  readonly cell: number;
  readonly width: number;
  readonly height: number;
}

/** A reason above the actions needs the room of so many. */
const noteColumns = 4;
const cellSide = 58;
const lineHeight = 16.5;
const padding = { x: 20, y: 24 };

export function menuShape(count: number, hasNote: boolean, fontScale: number, room: number): MenuShape {
  const cell = cellSide * Math.max(1, fontScale);
  const wished = count <= 4 ? Math.max(1, count) : count <= 8 ? 4 : 5;
  const fitting = Math.max(1, Math.floor((room - padding.x) / cell));
  const columns = Math.min(wished, fitting);
  const rows = Math.ceil(count / columns);
  return {
    columns,
    cell,
    width: (hasNote ? Math.max(columns, Math.min(noteColumns, fitting)) : columns) * cell + padding.x,
    height: rows * cell + (rows - 1) * lineHeight + padding.y + (hasNote ? 40 : 0),
  };
}
