import schema from "../../protocol/generated/tdSchema.json";

type Fields = Record<string, { type: string; optional: boolean }>;
const classes: Record<string, Fields | undefined> = schema.classes;
const unions: Record<string, string[] | undefined> = schema.unions;

/** In which way an object is more than anybody would write. */
interface Extremes {
  /** Elements of a list. Of the lists within it, only the first ones have many. */
  readonly width: number;
  /** Letters of a text. */
  readonly length: number;
  /** How often something lies within its like. */
  readonly depth: number;
  /** Numbers as far from zero as their type allows, above and below it in turn. */
  readonly hasOddNumbers?: boolean;
}

export const extremes = {
  wide: { width: 400, length: 20, depth: 2 },
  long: { width: 3, length: 4096, depth: 2 },
  deep: { width: 1, length: 20, depth: 300 },
  odd: { width: 2, length: 0, depth: 2, hasOddNumbers: true },
} satisfies Record<string, Extremes>;

/** What a parser looks at twice, or a font hasn't got: each text is made of one of them. */
const words = [
  "|a",
  " @ana",
  " **b**",
  " t.me/x",
  " __i",
  " 🙂",
  " مرحبا",
  " a.b.c",
  "      ",
  "\n",
  "`c`",
  "\ufffc",
];

/** An object of a TDLib class with everything that its fields can hold, and far too much of it. */
export function worstObject(className: string, { width, length, depth, hasOddNumbers }: Extremes) {
  let turn = 0;
  const next = () => {
    turn += 1;
    return turn;
  };

  const objectOf = (name: string, share: number, above: readonly string[]): Record<string, unknown> => {
    const path = [...above, name];
    const fields = Object.entries(classes[name] ?? {});
    return {
      "@type": name,
      ...Object.fromEntries(fields.map(([key, { type }]) => [key, valueFor(type, key, share, path)])),
    };
  };

  const valueFor = (type: string, key: string, share: number, path: readonly string[]): unknown => {
    const element = /^Array<(.*)>$/.exec(type)?.[1];
    if (element) {
      return Array.from({ length: Math.max(1, Math.floor(share)) }, (_, index) =>
        valueFor(element, key, index === 0 ? Math.sqrt(share) : 1, path),
      ).filter((value) => value !== undefined);
    }
    switch (type) {
      case "number":
        return numberFor(key);
      case "boolean":
        return true;
      case "int64":
        return hasOddNumbers ? `${next() % 2 ? "-" : ""}9223372036854775807` : `${next()}`;
      case "bytes":
        return "/9j/4AAQSkZJRgABAQEASABIAAD/2wBDAAEBAQ==";
      case "string":
        return key.includes("emoji") ? "🙂" : textOf(words[next() % words.length]!, length);
      default: {
        const isOpen = (name: string) =>
          path.filter((one) => one === name).length < depth && path.length < 400;
        const members = (unions[type] ?? [type]).filter((name) => classes[name] && isOpen(name));
        return members.length > 0 ? objectOf(members[next() % members.length]!, share, path) : undefined;
      }
    }
  };

  const numberFor = (key: string): number => {
    if (hasOddNumbers) return (next() % 2 ? 1 : -1) * (2 ** 53 - 1);
    if (key === "offset") return (next() * 7) % 4000;
    return key === "length" ? 9 : next();
  };

  return objectOf(className, width, []);
}

/** The same word again and again. */
export function textOf(word: string, length = 4096): string {
  return word.repeat(Math.ceil(length / word.length)).slice(0, length);
}
