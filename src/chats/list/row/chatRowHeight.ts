/** From one chat row to the next. */
export const chatRowHeight = 66;
