export type StringParams = Readonly<Record<string, string | number>>;

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** Puts the values in place of "{name}"; what nobody names stays, also in the values. */
export function fillIn(text: string, params: StringParams): string {
  return text.replace(/\{(\w+)\}/g, (place, name: string) =>
    Object.hasOwn(params, name) ? apart(String(params[name])) : place,
  );
}

/** A name in Hebrew or Arabic would turn the words and numbers beside it around. */
const apart = (value: string) =>
  rightToLeft.test(value) && !value.includes("\u2068") ? `\u2068${value}\u2069` : value;
