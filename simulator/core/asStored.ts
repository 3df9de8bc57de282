/**
 * A received object as the output class of the same shape. Reading a request fills all empty fields,
 * so that plain data needs no conversion.
 */
export const asStored = <T>(received: unknown): T => received as T;
