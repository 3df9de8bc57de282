/** The room that a row's tick takes. */
export const selectionInset = 48;
