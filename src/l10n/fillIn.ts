export type StringParams = Readonly<Record<string, string | number>>;

/** Puts the values in place of "{name}"; what nobody names stays. */
export function fillIn(text: string, params: StringParams): string {
  let filled = text;
  for (const [name, value] of Object.entries(params)) {
    filled = filled.replaceAll(`{${name}}`, () => String(value));
  }
  return filled;
}
