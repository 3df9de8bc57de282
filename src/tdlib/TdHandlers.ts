interface TdClass {
  readonly "@type": string;
}

/** One function for each class of a union, by "@type"; `handle` picks the one for an object. */
export type TdHandlers<U extends TdClass, Result = void, More extends readonly unknown[] = []> = {
  readonly [T in U["@type"]]?: (object: Extract<U, { readonly "@type": T }>, ...more: More) => Result;
};

/** Undefined when there is no handler for the object's class. */
export function handle<U extends TdClass, Result, More extends readonly unknown[]>(
  handlers: TdHandlers<U, Result, More>,
  object: U,
  ...more: More
): Result | undefined {
  const type: U["@type"] = object["@type"];
  if (!Object.hasOwn(handlers, type)) return undefined;
  // The compiler doesn't see that the name and the object belong together.
  return (handlers[type] as ((object: U, ...more: More) => Result) | undefined)?.(object, ...more);
}
