/** The list of all who have nothing: made once, and the same object each time, so that nothing looks changed. */
export const emptyList: readonly never[] = Object.freeze([]);
